import type { Corporation } from '@/api/corporation'
import {
  applyAddCorporationApply,
  attentionCorporationApply,
  cancelAttentionCorporationApply,
  exitCorporationApply,
} from '@/api/corporationApply'
import { toastTimeout } from '@/api/reasonText'
import type { ApiResponse } from '@/api/request'
import { flip, type Control } from '@/composables/flip'
import { useBusy } from '@/composables/useBusy'
import { emitAppEvent } from '@/platform/events'
import { askText, confirmDialog, toast } from '@/platform/messages'
import { useClubStore } from '@/stores/club'
import { joinState } from '@/utils/codes'
import { readOwnSociety } from '@/utils/ownSociety'

/** Characters of a question that a narrow phone shows in the field for its answer; a longer one also stands above it. */
const fieldWidth = 14

const followSociety: Control = {
  name: 'follow society',
  on: (corporationId) => attentionCorporationApply({ corporationId }),
  off: (corporationId) => cancelAttentionCorporationApply({ corporationId }),
}

/** Joining, leaving and following a society, one request under way. */
export function useSocietyActions(
  society: () => Corporation,
  applied: (joinedBefore: number) => void,
  followed: () => void,
) {
  const club = useClubStore()
  const { run } = useBusy()

  /** Undefined when the applicant thinks better of it; an empty answer counts. */
  async function askQuestion({ joinMethod, joinQuestion }: Corporation) {
    if (joinMethod !== 1) return ''
    const question = joinQuestion || '请输入内容'
    return askText('提示', { placeholder: question }, question.length > fieldWidth ? question : undefined)
  }

  async function send(step: Promise<ApiResponse>, joinedBefore: number) {
    if (await step.catch(toastTimeout)) applied(joinedBefore)
    emitAppEvent('place-changed')
  }

  async function apply() {
    // Whoever was removed from theirs hears of it only now.
    const own = club.clubInfo.id ? await readOwnSociety().catch(toastTimeout) : {}
    if (!own) return
    if (own.id) return toast('请先退出已加入的社团才可以进行申请')
    const answer = await askQuestion(society())
    if (answer === undefined) return
    await send(applyAddCorporationApply({ corporationId: society().id, answer }), joinState.none)
  }

  async function leave() {
    if (!(await confirmDialog('是否退出社团？', { danger: true }))) return
    await send(exitCorporationApply({ corporationId: society().id }), joinState.joined)
  }

  const join = () =>
    run(async () => {
      const { joined } = society()
      if (joined === joinState.applied) return toast('申请已提交，等待审核')
      await (joined === joinState.joined ? leave() : apply())
    })

  const follow = () =>
    run(async () => {
      const { id, joined, attention } = society()
      if (joined === joinState.joined) return toast('已加入的社团无法取消关注')
      if ((await flip(followSociety, id, attention === 1)) !== undefined) followed()
    })

  return { join, follow }
}
