/** The kind of a message and what it holds, as its sender's phone wrapped them. Anything else is a plain text. */
export function openEnvelope(message: string): { type?: unknown; content?: unknown } {
  try {
    const envelope: unknown = JSON.parse(message)
    if (typeof envelope === 'object' && envelope !== null) return envelope
  } catch {
    // Clients may send anything.
  }
  return { type: 'text', content: message }
}
