import { onMounted, ref, type Ref } from 'vue'
import { toast } from '@/platform/messages'
import { goBack } from '@/platform/page'

/**
 * What the server has proposed, as it came in the page's address. `isWhole` is asked before anything relies on it: an
 * address that was cut off or made up leads back.
 */
export function useProposal<Proposal extends object>(data: string, isWhole: (proposal: Partial<Proposal>) => boolean) {
  const proposal = ref() as Ref<Proposal | undefined>
  try {
    const sent: unknown = JSON.parse(data)
    if (sent && typeof sent === 'object' && isWhole(sent)) proposal.value = sent as Proposal
  } catch {
    // Told below.
  }
  onMounted(() => {
    if (proposal.value) return
    toast('数据异常')
    void goBack()
  })
  return proposal
}
