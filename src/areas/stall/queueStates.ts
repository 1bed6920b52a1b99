import { queueState } from '@/utils/codes'

const { waiting, ordered, paid, verified, done } = queueState

const tones: Record<number, 'due' | 'wait' | 'ship' | 'way' | 'done'> = {
  [waiting]: 'due',
  [ordered]: 'wait',
  [paid]: 'ship',
  [verified]: 'way',
  [done]: 'done',
}
/** Grey: out of the line. */
export const ticketTone = (status: number) => tones[status]
