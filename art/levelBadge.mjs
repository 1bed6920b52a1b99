const grounds = [
  '#8fb7e8',
  '#8fb7e8',
  '#7fc3b4',
  '#7fc3b4',
  '#a996e6',
  '#a996e6',
  '#e79ac0',
  '#e79ac0',
  '#f0b34c',
  '#ee8a5c',
]

/** A crown and a number on a pill. */
export const levelBadge = (level) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${level > 9 ? 46 : 38}" height="20" viewBox="0 0 ${level > 9 ? 46 : 38} 20"><rect width="100%" height="20" rx="10" fill="${grounds[level - 1]}"/><path d="M7 6.6l2.7 2.3L12 5.4l2.3 3.5L17 6.6l-1 7.4H8z" fill="#fff"/><text x="21" y="14.4" font-family="Arial,sans-serif" font-size="12" font-weight="700" fill="#fff">${level}</text></svg>`
