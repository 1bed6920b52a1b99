import { takeSharedTransitionRect, type Box } from '@/utils/sharedTransition'

/** The app's column on a wide screen, the screen on a phone. */
export const screenWidth = () => document.getElementById('app')?.clientWidth || window.innerWidth || 375

/** Design units, 750 to the width. */
const lowest = 220
const highest = 1000

/** What a picture at full width wants, within limits, in px. */
export function mediaHeight({ width, height }: Pick<Box, 'width' | 'height'>, screen = screenWidth()) {
  const units = Math.min(Math.max((750 * height) / width, lowest), highest)
  return Math.round((screen * units) / 750)
}

/** The card that opened the page, with the height that its picture gets here: nothing jumps when the post arrives. */
export function takeOpeningCard() {
  const card = takeSharedTransitionRect('article')
  return { card, height: card?.imageRect ? mediaHeight(card.imageRect) : 0 }
}
