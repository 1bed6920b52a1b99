const kept = new Map<string, string>()

/**
 * Short texts that live as long as the tab. Where a browser lets sites store nothing, even the question throws: there they
 * live until the next start.
 */
export const tabMemory = {
  get(key: string): string | null {
    try {
      return kept.get(key) ?? sessionStorage.getItem(key)
    } catch {
      return null
    }
  },

  /** False when the next start will have forgotten it. */
  set(key: string, text: string): boolean {
    try {
      sessionStorage.setItem(key, text)
      return true
    } catch {
      kept.set(key, text)
      return false
    }
  },
}
