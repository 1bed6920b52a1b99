import { rpx } from '@/utils/rpx'

export const pelluLoadingGif = '/static/images/common/pellu-loading.gif'

const ratio = 0.515625

/** The animation's height for a width in px; an unreadable width counts as 24. */
export const getLoadingHeight = (width: number | string) => Math.round(ratio * (Number(width) || 24))

/** "200rpx" stays in design units; anything else is a number of px. */
export function loadingBox(width: number | string) {
  if (String(width).includes('rpx')) {
    const units = Number.parseFloat(String(width))
    return { width: rpx(units), height: rpx(Math.round(ratio * units)) }
  }
  const px = Number(width) || 200
  return { width: `${px}px`, height: `${getLoadingHeight(px)}px` }
}
