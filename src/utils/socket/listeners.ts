const socketEvents = [
  'connect',
  'disconnect',
  'connect_error',
  'new_message',
  'system_message',
  'message_ack',
  'pong',
  'error',
  'new_group_message',
  'group_message_ack',
  'group_created',
  'group_members_added',
  'group_member_quit',
  'system_notice',
  'system_message_like_collect',
  'system_message_attention',
  'system_message_comment',
] as const

export type SocketEvent = (typeof socketEvents)[number]
export type SocketHandler = (payload?: any) => void

/** Pages listen here, so that they never touch the connection and outlive a new one. */
export function createListeners() {
  const handlers = new Map<SocketEvent, Set<SocketHandler>>(socketEvents.map((event) => [event, new Set()]))

  /** Listens until the returned function is called. */
  function add(event: SocketEvent, handler: SocketHandler | undefined): () => void {
    const listening = handlers.get(event)
    if (!listening || typeof handler !== 'function') return () => {}
    listening.add(handler)
    return () => void listening.delete(handler)
  }

  function dispatch(event: SocketEvent, payload?: unknown) {
    for (const handler of [...handlers.get(event)!]) {
      try {
        handler(payload)
      } catch (error) {
        console.error(`处理 socket 事件 ${event} 失败`, error)
      }
    }
  }

  return { add, dispatch }
}
