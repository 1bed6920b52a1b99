import { onPageShow } from '@/platform/page'

/**
 * Reads a shop's goods again each time their page comes back to the front: they have been edited on other pages, and
 * have sold. The choice of a picture only covers the page for a moment.
 */
export function useReloadOnReturn(reload: () => unknown) {
  let isUploading = false
  onPageShow(({ returning }) => {
    if (returning && !isUploading) void reload()
  })
  return { setUploading: (now: boolean) => void (isUploading = now) }
}
