import { encodeText } from '@/platform/encodeText'

/** "key=value&" for each pair that has a value; every pair ends with "&". */
export const toQueryString = (params: Record<string, unknown>) =>
  Object.entries(params)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(([key, value]) => `${encodeText(key)}=${encodeText(String(value))}&`)
    .join('')

export const withParams = (path: string, params?: Record<string, unknown>) => {
  const text = toQueryString(params ?? {})
  return text ? `${path}?${text.slice(0, -1)}` : path
}

/**
 * Values that become part of a path, each kept to its own segment: ids come from links, codes and comments,
 * and a "../" in one of them would turn the call into another.
 */
export function path(...values: (string | number)[]) {
  const segments = values.map((value) => encodeText(String(value)))
  if (segments.some((segment) => /^\.{0,2}$/.test(segment))) throw new Error('内容不存在')
  return segments.join('/')
}
