/** Base64 that can stand in an address: "-" and "_" in place of "+" and "/", no "=" at the end. */
export const base64Url = (bytes: Uint8Array) =>
  btoa(String.fromCharCode(...bytes))
    .replace(/\+/g, '-')
    .replace(/\//g, '_')
    .replace(/=+$/, '')
