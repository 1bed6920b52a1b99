import { computed, watch, type Ref } from 'vue'
import { quietly } from '@/api/quietly'
import type { CartTool } from '@/commerce/cart/CartBar.vue'
import { useShopCart } from '@/commerce/cart/useShopCart'
import { flip, isAwaited } from '@/composables/flip'
import { toggleFollow } from '@/composables/toggleFollow'
import { useRecord } from '@/composables/useRecord'
import { useShrinkClose } from '@/composables/useShrinkClose'
import { onAppEvent } from '@/platform/events'
import { toast } from '@/platform/messages'
import { onPageShow, usePage } from '@/platform/page'
import { sameId, type Id } from '@/utils/sameId'
import { takeSharedTransitionRect } from '@/utils/sharedTransition'
import type { FrontSettings } from './frontSettings'

interface Options {
  /** Where the page goes when it closes, if not to the one below. */
  leave?: () => Promise<boolean>
}

/** So often whoever waits for a shop to open sees how it stands, ms. */
const pause = 15_000

/** One shop as its customers see it, with what they have chosen there. */
export function useShopFront<Shop extends { id: Id }>(id: Id, settings: FrontSettings<Shop>, { leave }: Options = {}) {
  const { originType, followFlag, keepFlag, keepLabel, keep, drop, cards, tabBelow } = settings
  const {
    data: shop,
    state,
    reason,
    reload,
    change,
  } = useRecord(() => (id ? settings.load(id) : Promise.reject(settings.missing)))
  // Asked for beside the shop: its goods can follow as soon as there is a page for them.
  const categories = useRecord(() => (id ? settings.shelf.categories(id) : Promise.reject(settings.missing)))
  const cart = useShopCart(originType, id, settings)

  // It may have opened or closed meanwhile, and whoever has signed in on a page above follows other people than a guest.
  onPageShow(({ returning }) => {
    if (!id) return
    void cart.reload()
    if (returning) void reload()
  })
  useShrinkClose({ card: takeSharedTransitionRect(cards), tabBelow, leave })

  const facts = computed(() => shop.value && settings.facts(shop.value))
  const { shown } = usePage()
  watch(
    () => shown.value && facts.value?.mayOpen,
    (isAwaited, _, onEnd) => {
      if (!isAwaited) return
      const timer = setInterval(() => quietly(reload), pause)
      onEnd(() => clearInterval(timer))
    },
  )
  const turn = (flag: keyof Shop, isOn: boolean | undefined) => {
    if (isOn !== undefined) change({ [flag]: isOn } as Partial<Shop>)
    return isOn
  }

  // Also from their profile, or from a chat with them.
  onAppEvent('follow-changed', ({ userId, isFollowed }) =>
    change((one) =>
      sameId(userId, settings.facts(one).ownerId) ? ({ [followFlag]: isFollowed } as Partial<Shop>) : undefined,
    ),
  )
  async function follow() {
    if (!facts.value?.ownerId) return toast('用户信息不存在')
    await toggleFollow(facts.value.ownerId, facts.value.isFollowed, { quiet: true })
  }

  const keeping = { name: `keep ${originType}`, on: keep, off: drop }
  async function toggleKept() {
    const isKept = turn(keepFlag, await flip(keeping, id, facts.value?.isKept))
    if (isKept !== undefined) toast(isKept ? '收藏成功' : '取消收藏成功')
  }
  const keepTool = computed<CartTool>(() => ({
    label: keepLabel,
    icon: 'star',
    kept: facts.value?.isKept,
    awaited: isAwaited(keeping, id),
    act: toggleKept,
  }))

  return {
    id,
    settings,
    shop: shop as Ref<Shop | undefined>,
    facts,
    state,
    reason,
    reload,
    categories,
    cart,
    follow,
    keepTool,
  }
}

export type ShopFront<Shop extends { id: Id }> = ReturnType<typeof useShopFront<Shop>>
