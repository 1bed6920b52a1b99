import { post } from './client'

export interface Feedback {
  /** 0 an idea, 1 slow or crashing, 2 hard to use, 3 anything else. */
  type: number
  content: string
  /** JSON text of the picture list. */
  fileUrl: string
  clientMsgId?: string
}

export const insertFeedbackInformation = (feedback: Feedback) => post('feedbackInformation/insert', feedback)
