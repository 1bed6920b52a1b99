/** The browser tests need a Chromium. Where there is none and Debian's packages are at hand, this installs it. */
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

const found =
  process.env.CHROMIUM_PATH || ['chromium', 'chromium-browser', 'google-chrome', 'chrome'].map(has).find(Boolean)
if (!found) {
  if (!has('apt-get') || process.getuid?.() !== 0) {
    console.error('The browser tests need Chromium: install it, or name it in CHROMIUM_PATH.')
    process.exit(1)
  }
  console.log('Installing Chromium for the browser tests')
  const options = { stdio: 'inherit', env: { ...process.env, DEBIAN_FRONTEND: 'noninteractive' } }
  execSync('apt-get update -qq', options)
  execSync('apt-get install -y -qq --no-install-recommends chromium fonts-noto-cjk > /dev/null', options)
}
