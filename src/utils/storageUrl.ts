import { base64Url } from './base64Url'

/** A frame of a stored video, which the object storage renders on request. */
export const videoSnapshotUrl = (video: string, milliseconds: number) =>
  `${video}?x-oss-process=video/snapshot,t_${milliseconds},m_fast`

const watermarkProcess = 'x-oss-process=image/watermark'

/** White letters at the bottom right, in a font that the storage knows by this name. */
const watermarkLook = 'type_ZmFuZ3poZW5naGVpdGk,color_FFFFFF,shadow_50,t_100,g_se,x_10,y_10'

/** A stored picture with its author's name written on it. */
export function watermarkImageUrl(address: string, author: string | undefined) {
  const text = base64Url(new TextEncoder().encode(`Pellu@${author ?? ''}`))
  return address && withQuery(address, `${watermarkProcess},text_${text},${watermarkLook}`)
}

/** Puts the watermark that one address of a picture asks for onto another address of it. */
export function copyWatermark(from: string, to: string) {
  const pieces = from.replace(/^[^?]*\??/, '').split('&')
  const watermark = pieces.filter((piece) => piece.includes(watermarkProcess)).join('&')
  return to && watermark ? withQuery(to, watermark) : to
}

const withQuery = (address: string, piece: string) => `${address}${address.includes('?') ? '&' : '?'}${piece}`
