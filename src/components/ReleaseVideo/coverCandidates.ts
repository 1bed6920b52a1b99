import { videoSnapshotUrl } from '@/utils/storageUrl'

export const defaultCover = (video: string) => (video ? videoSnapshotUrl(video, 1000) : '')

/** The cover of now, then one frame for each whole second of the video; at least the first, when nobody knows its length. */
export function coverCandidates(video: string, cover: string, duration: number) {
  const frames = Array.from({ length: Math.max(1, Math.floor(duration)) }, (_, second) =>
    videoSnapshotUrl(video, (second + 1) * 1000),
  )
  return [...new Set([cover, ...frames])].filter(Boolean)
}
