/**
 * Rows keep the server's own pictures and files as "/app/...". What leaves the server names the host under which
 * the receiver reached it: a phone in the same network sees another one than this machine's browser.
 */
export const withOrigin = (json: string, origin: string) =>
  json.replace(/"\/app\/(pictures|files|packages)\//g, `"${origin}/app/$1/`)
