import { goBack, onBackPress, switchTab, usePage, type PagePath } from '@/platform/page'
import { wait } from '@/platform/wait'
import { rpx } from '@/utils/rpx'
import type { SharedTransitionRect } from '@/utils/sharedTransition'

/** No motion holds up the closing for longer, in ms. */
const patience = 900
/** The page below is drawn before it shows. */
const moment = 50

interface ShrinkClose {
  /** The card that was tapped; none when the page was opened another way. */
  card: SharedTransitionRect | undefined
  /** How the page goes back into its card; it shrinks as a whole when missing. */
  shrink?: (card: SharedTransitionRect) => Promise<unknown>
  /** Makes the page whole again after `shrink`, when somebody held it after all. */
  restore?: () => void
  /** The tab that whoever came from outside is led to; the home tab when missing. */
  tabBelow?: PagePath
  /** Closes the page, where one step back isn't the way. Answers false when it was held. */
  leave?: () => Promise<boolean>
}

/** The user's back lets a page shrink into the card that it came from, above the page below. It closes once, in any case. */
export function useShrinkClose({ card, shrink, restore, tabBelow, leave: close = goBack }: ShrinkClose) {
  const { element, showPageBelow, isLowest } = usePage()
  let leaving = false
  let motion: Animation | undefined

  onBackPress((by) => {
    if (by === 'code') return false
    if (!leaving) void leave()
    return true
  })

  async function leave() {
    leaving = true
    if (tabBelow && isLowest()) return switchTab(tabBelow)
    showPageBelow()
    try {
      await Promise.race([card ? (shrink ?? shrinkWhole)(card) : wait(moment), wait(patience)])
    } catch (error) {
      console.warn('The page did not shrink into its card', error)
    }
    if (await close()) return
    // Held after all, or the lowest page: it must be whole and able to leave again.
    leaving = false
    motion?.cancel()
    restore?.()
  }

  function shrinkWhole({ left, top, width, height }: SharedTransitionRect) {
    const { clientWidth, clientHeight } = element.value!
    // One scale for both directions: faces stay round. What doesn't fit into the card is cut off.
    const scale = Math.max(width / clientWidth, height / clientHeight)
    const cut = `0 ${clientWidth - width / scale}px ${clientHeight - height / scale}px 0`
    motion = element.value!.animate(
      [
        { transform: 'none', transformOrigin: 'top left', clipPath: 'inset(0 0 0 0 round 0px)' },
        {
          transform: `translate(${left}px, ${top}px) scale(${scale})`,
          transformOrigin: 'top left',
          clipPath: `inset(${cut} round calc(${rpx(16)} / ${scale}))`,
        },
      ],
      { duration: 280, easing: 'cubic-bezier(0.2, 0, 0, 1)', fill: 'forwards' },
    )
    return motion.finished
  }
}
