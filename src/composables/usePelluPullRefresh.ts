import { computed, ref, type CSSProperties } from 'vue'

export interface PullRefreshOptions {
  /** Pull distance in px at which letting go refreshes. */
  threshold?: number
  maxDistance?: number
  /** Pull distance per px of finger travel. */
  damping?: number
  /** How long a refresh shows at least, and how long the list then waits before it springs back, in ms. */
  minDuration?: number
  settleMs?: number
  /** Finger travel in px before the gesture counts as a pull or a sideways swipe. */
  directionLockThreshold?: number
  /** How much larger than the sideways travel a pull must be; 0 takes every move for a pull. */
  verticalDirectionRatio?: number
  /** The page's scroll view pulls by itself (PelluScrollView) and reports it; otherwise the page hands in touches. */
  nativeRefresher?: boolean
}

/** Pull down to refresh, for a page that wires its own scroll view. PageFrame and PelluScrollView do it by `refresh`. */
export function usePelluPullRefresh(onRefresh: () => unknown, options: PullRefreshOptions = {}) {
  const {
    threshold = 70,
    maxDistance = 180,
    damping = 0.48,
    minDuration = 900,
    settleMs = 320,
    directionLockThreshold = 8,
    verticalDirectionRatio = 1.12,
    nativeRefresher = false,
  } = options

  const refreshing = ref(false)
  const isPulling = ref(false)
  const pullDistance = ref(0)
  const pullDirection = ref<'' | 'vertical' | 'horizontal'>('')
  const refresherTriggered = ref(false)
  let scrollTop = 0
  let start: { x: number; y: number } | undefined

  function pullTo(travel: number) {
    pullDistance.value = Math.min(Math.max(travel, 0) * damping, maxDistance)
    isPulling.value = pullDistance.value > 0
  }

  function springBack() {
    if (!refreshing.value) pullTo(0)
  }

  function handleScroll(event: Event) {
    scrollTop = (event.target as Element | null)?.scrollTop ?? 0
  }

  function handlePullStart(event: TouchEvent) {
    if (refreshing.value) return
    start = scrollTop <= 2 && !isScrolledInside(event) ? pointOf(event) : undefined
    pullDirection.value = ''
  }

  function handlePullMove(event: TouchEvent) {
    // A list inside this one may have taken the pull already.
    if (refreshing.value || !start || event.defaultPrevented) return
    const { x, y } = pointOf(event)
    const dx = x - start.x
    const dy = y - start.y
    const isDownward = dy > 0 && dy >= verticalDirectionRatio * Math.abs(dx)
    // From the first move on, or the web view starts a scroll of its own that can't be stopped any more.
    if (isDownward && pullDirection.value !== 'horizontal' && event.cancelable) event.preventDefault()

    if (!pullDirection.value) {
      if (Math.max(Math.abs(dx), Math.abs(dy)) < directionLockThreshold) return
      pullDirection.value = isDownward || !verticalDirectionRatio ? 'vertical' : 'horizontal'
    }
    pullTo(pullDirection.value === 'vertical' ? dy : 0)
  }

  function handlePullEnd() {
    start = undefined
    pullDirection.value = ''
    if (refreshing.value) return
    if (pullDistance.value >= threshold) void runRefresh()
    else springBack()
  }

  function handleRefresherPulling({ dy }: { dy: number }) {
    if (!refreshing.value) pullTo(dy)
  }

  const handleRefresherRefresh = () => runRefresh(true)

  function handleRefresherAbort() {
    if (!refreshing.value) finishRefresh()
  }

  /** Settles with `onRefresh`, before the list springs back. */
  async function runRefresh(byRefresher = false) {
    if (refreshing.value) return
    refreshing.value = true
    isPulling.value = true
    pullDistance.value = threshold
    refresherTriggered.value = nativeRefresher && byRefresher
    const started = Date.now()
    try {
      await onRefresh()
    } catch (error) {
      console.warn('下拉刷新失败：', error)
    }
    setTimeout(finishRefresh, Math.max(0, minDuration - (Date.now() - started)) + settleMs)
  }

  function finishRefresh() {
    refreshing.value = false
    refresherTriggered.value = false
    pullTo(0)
  }

  const showRefreshLayer = computed(() => isPulling.value || refreshing.value)
  const refreshProgress = computed(() => Math.min(pullDistance.value / threshold, 1))
  const pullVisualDistance = computed(() => (refreshing.value ? threshold : pullDistance.value))

  const contentPaddingStyle = computed<CSSProperties>(() => {
    if (nativeRefresher) return {}
    const followsFinger = pullDirection.value === 'vertical' && !refreshing.value
    return {
      paddingTop: `${pullVisualDistance.value}px`,
      transition: followsFinger ? 'none' : 'padding-top 0.24s ease-out',
    }
  })

  const refreshIndicatorStyle = computed<CSSProperties>(() => {
    const drop = Math.min(0.22 * pullVisualDistance.value, 28)
    return { transform: `translate(-50%, ${drop}px) scale(${0.78 + 0.22 * refreshProgress.value ** 2})` }
  })

  const refreshLoadingWidth = computed(() => {
    const units = refreshing.value ? 120 : 88 * (0.72 + 0.28 * refreshProgress.value)
    return `${Math.round(units)}rpx`
  })

  const refreshTipText = computed(() => {
    if (refreshing.value) return '刷新中...'
    if (pullDistance.value >= threshold) return '松开刷新'
    return pullDistance.value > 8 ? '下拉刷新' : ''
  })

  return {
    refreshing,
    isPulling,
    pullDistance,
    pullDirection,
    refresherTriggered,
    showRefreshLayer,
    refreshProgress,
    pullVisualDistance,
    contentPaddingStyle,
    refreshIndicatorStyle,
    refreshLoadingWidth,
    refreshTipText,
    handleScroll,
    handlePullStart,
    handlePullMove,
    handlePullEnd,
    handleRefresherPulling,
    handleRefresherRefresh,
    handleRefresherRestore: springBack,
    handleRefresherAbort,
    runRefresh,
    finishRefresh,
  }
}

function pointOf(event: TouchEvent) {
  const touch = event.touches[0] ?? event.changedTouches[0]
  return { x: touch?.clientX ?? 0, y: touch?.clientY ?? 0 }
}

/** A text field or list that stands inside and is scrolled down goes up first. */
function isScrolledInside({ target, currentTarget }: TouchEvent) {
  for (let at = target as Element | null; at && at !== currentTarget; at = at.parentElement) {
    if (at.scrollTop > 2) return true
  }
  return false
}
