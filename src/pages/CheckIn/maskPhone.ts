/** "138****8000"; nothing is hidden of what is too short for a number. */
export function maskPhone(phone: string | null | undefined) {
  const text = String(phone ?? '')
  return text.length < 7 ? text || '--' : `${text.slice(0, 3)}****${text.slice(-4)}`
}
