import { storage } from '@/platform/storage'

export interface Box {
  left: number
  top: number
  width: number
  height: number
}

/** Where a tapped card and its picture stood, in px of the window, for the page that grows out of it. */
export interface SharedTransitionRect extends Box {
  /** Null for a card without a picture. */
  imageRect: Box | null
  imageUrl: string
  borderRadius: number
  /** "widthFix": at full width with its own height; "aspectFill": cropped to fill its box. */
  imageMode: 'widthFix' | 'aspectFill'
  /** 0 when unknown. */
  naturalWidth: number
  naturalHeight: number
  timestamp: number
}

const lifetime = 30_000
const keyOf = (kind: string) => `pellu_shared_transition_rect_${kind || 'default'}`

export function saveSharedTransitionRect(kind: string, raw: Partial<SharedTransitionRect>) {
  const rect = normalizeSharedTransitionRect(raw)
  if (rect) storage.set(keyOf(kind), rect)
}

/** Takes the record out of its slot: the same page opened another way finds none. */
export function takeSharedTransitionRect(kind: string) {
  const raw = storage.get<Partial<SharedTransitionRect>>(keyOf(kind))
  storage.remove(keyOf(kind))
  const isFresh = Date.now() - numberOf(raw?.timestamp) <= lifetime
  return isFresh ? normalizeSharedTransitionRect(raw) : undefined
}

export function normalizeSharedTransitionRect(
  raw: Partial<SharedTransitionRect> | null | undefined,
): SharedTransitionRect | undefined {
  const box = boxOf(raw)
  if (!raw || !box) return undefined
  return {
    ...box,
    imageRect: boxOf(raw.imageRect) ?? null,
    imageUrl: typeof raw.imageUrl === 'string' ? raw.imageUrl : '',
    borderRadius: numberOf(raw.borderRadius),
    imageMode: raw.imageMode === 'widthFix' ? 'widthFix' : 'aspectFill',
    naturalWidth: Math.max(numberOf(raw.naturalWidth), 0),
    naturalHeight: Math.max(numberOf(raw.naturalHeight), 0),
    timestamp: Date.now(),
  }
}

function boxOf(raw: Partial<Box> | null | undefined): Box | undefined {
  const [left, top, width, height] = [raw?.left, raw?.top, raw?.width, raw?.height].map(numberOf) as [
    number,
    number,
    number,
    number,
  ]
  return width > 0 && height > 0 ? { left, top, width, height } : undefined
}

const numberOf = (value: unknown) => (Number.isFinite(Number(value)) ? Number(value) : 0)
