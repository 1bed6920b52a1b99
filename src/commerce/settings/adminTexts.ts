/** What the page that appoints admins says. */
export interface AdminTexts {
  /** On the button of who is one already: a tap takes the rights away. */
  added: string
  removal: { title?: string; question: string }
  tooMany: string
  /** Asked before somebody becomes one; nothing where the tap is enough. */
  appointment?: string
}

export const usualTexts: AdminTexts = {
  added: '已添加',
  removal: { question: '是否移除管理权限？' },
  tooMany: '管理员数量不能超过3个',
}
