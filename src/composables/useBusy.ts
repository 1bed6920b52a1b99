import { ref } from 'vue'

/** One run at a time: a second tap while the first is under way does nothing. */
export function useBusy() {
  const busy = ref(false)

  async function run<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (busy.value) return
    busy.value = true
    try {
      return await work()
    } finally {
      busy.value = false
    }
  }

  return { busy, run }
}
