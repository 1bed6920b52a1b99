import type { BoothOrderPreview } from '@/api/boothOrder'

/** Gifts count, too: whoever hands the goods out counts them. */
export const piecesIn = ({ boothOrderGoodsDto }: BoothOrderPreview) =>
  boothOrderGoodsDto.reduce((pieces, { quantity }) => pieces + Number(quantity), 0)
