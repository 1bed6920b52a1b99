/** Android's back key. Where there is nothing to go back to, the app steps into the background as it stands. */
export async function followBackKey(pressBack: () => Promise<boolean>) {
  const { App } = await import('@capacitor/app')
  await App.addListener('backButton', async () => {
    if (!(await pressBack())) await App.minimizeApp()
  })
}
