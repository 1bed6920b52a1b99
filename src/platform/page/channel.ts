type Listener = (payload: never) => void

/** One end of the line between a page and its opener. What is sent before the other side listens is kept for it. */
export interface PageChannel {
  emit(event: string, payload?: unknown): void
  on<Payload = unknown>(event: string, listener: (payload: Payload) => void): () => void
}

class End implements PageChannel {
  private readonly listeners = new Map<string, Set<Listener>>()
  private readonly kept = new Map<string, unknown[]>()
  other!: End

  emit(event: string, payload?: unknown) {
    this.other.receive(event, payload)
  }

  on<Payload>(event: string, listener: (payload: Payload) => void) {
    const listeners = this.listeners.get(event) ?? new Set()
    this.listeners.set(event, listeners)
    listeners.add(listener as Listener)
    const kept = this.kept.get(event) ?? []
    this.kept.delete(event)
    for (const payload of kept) listener(payload as Payload)
    return () => void listeners.delete(listener as Listener)
  }

  private receive(event: string, payload: unknown) {
    const listeners = this.listeners.get(event)
    if (listeners?.size) for (const listener of [...listeners]) listener(payload as never)
    else this.kept.set(event, [...(this.kept.get(event) ?? []), payload])
  }
}

export function createChannel(): { opener: PageChannel; page: PageChannel } {
  const opener = new End()
  const page = new End()
  opener.other = page
  page.other = opener
  return { opener, page }
}
