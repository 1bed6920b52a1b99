/** The browser tests need a Chromium and, for half of the phones, a WebKit. Where Debian's packages are at hand, this installs them. */
import { execSync } from 'node:child_process'

const has = (command) => {
  try {
    return execSync(`command -v ${command}`, { stdio: ['ignore', 'pipe', 'ignore'] })
      .toString()
      .trim()
  } catch {
    return ''
  }
}

const chromiums = ['chromium-headless-shell', 'chromium', 'chromium-browser', 'google-chrome', 'chrome']
const hasChromium = () => Boolean(process.env.CHROMIUM_PATH) || chromiums.some(has)
const hasWebKit = () => Boolean(has('WebKitWebDriver') && has('xvfb-run'))

const missing = [
  // Also beside a Chromium with windows: the tests take half of the processor's time without them.
  ...(process.env.CHROMIUM_PATH || has('chromium-headless-shell') ? [] : ['chromium-headless-shell', 'fonts-noto-cjk']),
  ...(hasWebKit() ? [] : ['webkit2gtk-driver', 'xvfb', 'xauth']),
]

if (missing.length && has('apt-get') && process.getuid?.() === 0) {
  console.log(`Installing for the browser tests: ${missing.join(', ')}`)
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  try {
    execSync('apt-get update -qq', options)
    execSync(`apt-get install -y -qq --no-install-recommends ${missing.join(' ')} > /dev/null`, options)
  } catch (error) {
    console.error(`Not installed: ${error.message}`)
  }
}
if (!hasChromium()) {
  console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.')
  process.exit(1)
}
if (!hasWebKit()) {
  console.log('No WebKit here: its tests are skipped. On Debian: apt-get install webkit2gtk-driver xvfb xauth')
}
