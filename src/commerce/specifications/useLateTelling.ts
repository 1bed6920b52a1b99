import { usePage } from '@/platform/page'

/** Wraps calls: what is done only after their page has been left changes the goods that the page below shows. */
export function useLateTelling() {
  const { opener, isOnTop } = usePage()
  return <Args extends unknown[], Answer>(call: (...args: Args) => Promise<Answer>) =>
    async (...args: Args) => {
      const answer = await call(...args)
      if (!isOnTop()) opener.emit('update')
      return answer
    }
}
