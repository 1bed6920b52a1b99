import { nextTick, ref, type Ref } from 'vue'
import { goBack, onBackPress, usePage } from '@/platform/page'
import type { SharedTransitionRect } from '@/utils/sharedTransition'
import type SharedImageHero from './components/SharedImageHero.vue'

const pause = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds))

interface Flight {
  /** The card that was tapped; none when the page was opened another way. */
  card: SharedTransitionRect | undefined
  hero: Ref<InstanceType<typeof SharedImageHero> | undefined>
  /** Where the post's pictures stand on the page. */
  media: () => Element | null | undefined
  /** The address of the post's first picture. */
  picture: () => string | undefined
}

/** Leaving the page flies its picture back onto the card. The page closes once, within 900 ms, whatever happens. */
export function useFlightBack({ card, hero, media, picture }: Flight) {
  const { element, showPageBelow } = usePage()
  /** Only the flying picture is left of the page. */
  const cleared = ref(false)
  let leaving = false

  onBackPress((by) => {
    if (by === 'code') return false
    if (!leaving) void leave()
    return true
  })

  async function leave() {
    leaving = true
    showPageBelow()
    try {
      await Promise.race([card ? fly(card) : pause(50), pause(900)])
    } catch (error) {
      console.warn('[article] back shared transition failed', error)
    }
    // Somebody held the page after all, or it is the lowest one: it must be whole and able to leave again.
    if (!(await goBack())) restore()
  }

  async function fly(card: SharedTransitionRect) {
    const box = media()?.getBoundingClientRect()
    if (!box?.width || !hero.value) return
    const { left, top, width, height } = box
    await hero.value.showAt({ left, top, width, height }, picture() || card.imageUrl, 0, card.imageMode)
    cleared.value = true
    element.value!.style.background = 'transparent'
    await nextTick()
    await hero.value.animateShrinkLinear(card.imageRect ?? card, card.borderRadius || 16)
  }

  function restore() {
    leaving = cleared.value = false
    element.value!.style.background = ''
    hero.value?.hide()
  }

  return { cleared }
}
