/** "12,480", "1,286.50", with at most two decimals. The language's own way takes a hundred times as long. */
export const groupedNumber = (value: number, decimals = 0) =>
  value.toFixed(decimals).replace(/\B(?=(\d{3})+(?!\d))/g, ',')
