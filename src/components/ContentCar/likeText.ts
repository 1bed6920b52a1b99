/** 342, 1.2w: the like count as cards show it. */
export const likeText = (likes: number | null | undefined) =>
  !likes || likes < 0 ? '0' : likes >= 10000 ? `${(likes / 10000).toFixed(1)}w` : String(likes)
