/** A short tick under the finger, for a long press or a drag. Phones without it stay still. */
export async function vibrateShort(): Promise<void> {
  if (!__PHONE__) return void navigator.vibrate?.(15)
  const { Haptics, ImpactStyle } = await import('@capacitor/haptics')
  await Haptics.impact({ style: ImpactStyle.Light }).catch(() => undefined)
}
