/** A fan convention. */
export interface Convention {
  id: number
  img: string
  title: string
  createTime: string
  endTime: string
  address: string
  tags: string[]
  /** Yuan. */
  price: number
  /** How many want to go. */
  people: number
}

export const posters = [1, 2, 3].map((number) => ({ filePath: `/static/images/expo/${number}.svg` }))

const row = (
  title: string,
  [createTime, endTime]: [string, string],
  address: string,
  tags: string,
  price: number,
  people: number,
) => ({ title, createTime, endTime, address, tags: tags.split(' '), price, people })

/** Until conventions come from the server, the pages show these. */
export const conventions: Convention[] = [
  row('星海动漫嘉年华', ['2027-01-16 09:00:00', '2027-01-17 17:00:00'], '会展中心 3 号馆', '综合 cos', 49.9, 3206),
  row('同人志即卖会·冬', ['2027-01-23 10:00:00', '2027-01-23 17:00:00'], '文化宫一层展厅', '同人', 35, 1840),
  row('BJD 娃娃茶话会', ['2027-01-30 13:00:00', '2027-01-30 18:00:00'], '湖畔酒店二层宴会厅', 'BJD 茶话会', 68, 412),
  row('春节游园祭', ['2027-02-08 10:00:00', '2027-02-10 20:00:00'], '人民公园', '汉服 游园', 20, 5120),
  row('声优与配音之夜', ['2027-02-20 19:00:00', '2027-02-20 21:30:00'], '大剧院小剧场', '声优', 188, 960),
  row('复古游戏市集', ['2027-02-27 10:00:00', '2027-02-28 18:00:00'], '创意园 8 号仓库', '游戏 市集', 30, 733),
  row('国风同人展', ['2027-03-06 09:30:00', '2027-03-07 17:00:00'], '博物馆东广场', '国风 同人', 45, 1520),
  row('手办模型大展', ['2027-03-13 09:00:00', '2027-03-14 17:00:00'], '会展中心 1 号馆', '手办 模型', 59.9, 2264),
  row('谷子交换日', ['2027-03-20 11:00:00', '2027-03-20 18:00:00'], '地铁广场 B1 层中庭', '谷子', 0, 3890),
  row('樱花 cos 摄影会', ['2027-03-27 08:00:00', '2027-03-27 18:00:00'], '植物园北门', 'cos 摄影', 25.5, 1377),
  row('原创漫画家签售', ['2027-04-03 14:00:00', '2027-04-03 17:00:00'], '书城四层活动区', '原创 签售', 15, 608),
  row('五月动漫节', ['2027-05-01 09:00:00', '2027-05-04 18:00:00'], '会展中心全馆', '综合 舞台', 79, 8042),
].map((convention, index) => ({ ...convention, id: index + 1, img: posters[index % posters.length]!.filePath }))
