/** The three ways in which group-buys are listed, and what the server calls them. */
export const groupBuySorts = [
  { title: '推荐', sortType: 2 },
  { title: '即将拼成', sortType: 1 },
  { title: '即将截团', sortType: 0 },
]

export const storeSorts = [
  { title: '推荐', orderBy: 0 },
  { title: '热门店铺', orderBy: 1 },
  { title: '最新发布', orderBy: 2 },
]
