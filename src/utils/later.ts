/** Calls back after that time; the returned function takes the call back. */
export function later(milliseconds: number, callback: () => void) {
  const timer = setTimeout(callback, milliseconds)
  return () => clearTimeout(timer)
}
