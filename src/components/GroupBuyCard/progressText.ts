/** "37.50"; "0" for a group-buy that says nothing of its progress. */
export const progressText = (percent: number | string | null | undefined) =>
  percent === null || percent === undefined || percent === '' ? '0' : Number(percent).toFixed(2)
