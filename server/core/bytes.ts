export const attachment = (name: string) => `attachment; filename*=UTF-8''${encodeURIComponent(name)}`

/** A file's bytes, or the part that was asked for: players jump in a video before it has arrived. */
export function sendBytes(
  request: Request,
  bytes: Uint8Array<ArrayBuffer>,
  type: string,
  headers: Record<string, string> = {},
) {
  const common = { 'Content-Type': type, 'Accept-Ranges': 'bytes', 'X-Content-Type-Options': 'nosniff', ...headers }
  const range = /^bytes=(\d*)-(\d*)$/.exec(request.headers.get('Range') ?? '')
  if (!range || (!range[1] && !range[2])) {
    return new Response(bytes, { headers: { ...common, 'Content-Length': String(bytes.length) } })
  }
  const last = bytes.length - 1
  const start = range[1] ? Number(range[1]) : Math.max(bytes.length - Number(range[2]), 0)
  const end = range[1] && range[2] ? Math.min(Number(range[2]), last) : last
  if (start > end) return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${bytes.length}` } })
  return new Response(bytes.subarray(start, end + 1), {
    status: 206,
    headers: {
      ...common,
      'Content-Range': `bytes ${start}-${end}/${bytes.length}`,
      'Content-Length': String(end - start + 1),
    },
  })
}
