export { pageAddress, pagePath, pageQuery, type PageAddress, type PagePath, type PageQuery } from './address'
export { followEdgeSwipe, takeFinger } from './edgeSwipe'
export {
  goBack,
  goBackPast,
  goBackTo,
  openPage,
  openRoute,
  pressBack,
  relaunch,
  replacePage,
  setMotionRule,
  startNavigation,
  switchTab,
  type OpenOptions,
} from './navigation'
export { preloadPage } from './preload'
export {
  addressBelow,
  followTopPage,
  getCurrentPagePath,
  isAnythingWritten,
  isPageOpen,
  isWrittenOn,
  useRoutes,
  type Motion,
  type PageRoute,
} from './stack'
export {
  guardUnload,
  holdBackWhile,
  onBackPress,
  onPageHide,
  onPageRetry,
  onPageShow,
  usePage,
  usePageRetry,
  usePageShown,
} from './usePage'
