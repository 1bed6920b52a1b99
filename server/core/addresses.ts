/** A proxy that speaks HTTPS for this server says so in a header, some by WSS: a secure page loads no other pictures. */
export const originOutside = (origin: string, spokenByProxy: string | string[] = '') =>
  origin.replace(/^http:/, /^(https|wss)\b/.test(String(spokenByProxy)) ? 'https:' : 'http:')

/**
 * Rows keep the server's own pictures and files as "/app/...". Outside, their addresses name the host under which
 * each receiver reaches this server: a phone in the same network knows another one than this machine's browser.
 */
export const withOrigin = (json: string, origin: string) =>
  json.replace(/"\/app\/(pictures|files|packages)\//g, `"${origin}/app/$1/`)

/** The way back, for whatever a caller sends. */
export const withoutOrigin = <Value>(value: Value, origin: string): Value =>
  value === undefined ? value : JSON.parse(JSON.stringify(value).replaceAll(`"${origin}/app/`, '"/app/'))
