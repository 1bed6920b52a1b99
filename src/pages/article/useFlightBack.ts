import { nextTick, ref, type Ref } from 'vue'
import { useShrinkClose } from '@/composables/useShrinkClose'
import { usePage } from '@/platform/page'
import type { SharedTransitionRect } from '@/utils/sharedTransition'
import type SharedImageHero from './components/SharedImageHero.vue'

interface Flight {
  /** The card that was tapped; none when the page was opened another way. */
  card: SharedTransitionRect | undefined
  hero: Ref<InstanceType<typeof SharedImageHero> | undefined>
  /** Where the post's pictures stand on the page. */
  media: () => Element | null | undefined
  /** The address of the post's first picture. */
  picture: () => string | undefined
}

/** Leaving the page flies its picture back onto the card. */
export function useFlightBack({ card, hero, media, picture }: Flight) {
  const { element } = usePage()
  /** Only the flying picture is left of the page. */
  const cleared = ref(false)

  async function fly(to: SharedTransitionRect) {
    const box = media()?.getBoundingClientRect()
    if (!box?.width || !hero.value) return
    const { left, top, width, height } = box
    await hero.value.showAt({ left, top, width, height }, picture() || to.imageUrl, 0, to.imageMode)
    cleared.value = true
    element.value!.style.background = 'transparent'
    await nextTick()
    await hero.value.animateShrinkLinear(to.imageRect ?? to, to.borderRadius || 16)
  }

  function restore() {
    cleared.value = false
    element.value!.style.background = ''
    hero.value?.hide()
  }

  useShrinkClose({ card, shrink: fly, restore })
  return { cleared }
}
