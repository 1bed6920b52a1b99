/**
 * Draws the badge for levels 1 to 10, whose colours stand here in order, level 1 at index 0. Level
 * 10 widens the pill from 38 to 46 for its second digit.
 */
const grounds = [
  '#3f72b8',
  '#3f72b8',
  '#2a7a6b',
  '#2a7a6b',
  '#6d57c9',
  '#6d57c9',
  '#b8457d',
  '#b8457d',
  '#a3670a',
  '#c04a1e',
]

/** A crown and a number on a pill. */
export const levelBadge = (level) =>
  `<svg xmlns="http://www.w3.org/2000/svg" width="${level > 9 ? 46 : 38}" height="20" viewBox="0 0 ${level > 9 ? 46 : 38} 20"><rect width="100%" height="20" rx="10" fill="${grounds[level - 1]}"/><path d="M7 6.6l2.7 2.3L12 5.4l2.3 3.5L17 6.6l-1 7.4H8z" fill="#fff"/><text x="21" y="14.4" font-family="Arial,sans-serif" font-size="12" font-weight="700" fill="#fff">${level}</text></svg>`
