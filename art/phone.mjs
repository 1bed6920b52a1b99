// Draws the app's icons and the picture of its start into the phone projects, before each sync.
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs'
import { dirname } from 'node:path'
import sharp from 'sharp'
import { pellu, withMascot } from './mascot.mjs'

const read = (path) => readFileSync(new URL(path, import.meta.url), 'utf8')

const logo = read('images/logo.svg')
const withCorners = (radius) => withMascot(logo.replace('rx="29"', `rx="${radius}"`))

/** Launchers cut and move Android's icon: both layers reach a quarter further than the logo. */
const wide = (svg) => withMascot(svg.replace(/viewBox="[^"]*"/, 'viewBox="-32 -32 192 192"'))
const ground = wide(
  logo
    .replace('<rect width="128" height="128" rx="29"', '<rect x="-32" y="-32" width="192" height="192"')
    .replace(/<g .*<\/g>/, ''),
)
const face = wide(logo.replace(/<rect[^]*(?=<g )/, ''))

const start = (size, middle = 64, paper = '') =>
  withMascot(`<svg xmlns="http://www.w3.org/2000/svg" width="512" height="512" viewBox="0 0 128 128">${paper}
    <g transform="translate(64 ${middle}) scale(${size}) translate(-64 -61)">${pellu()}</g></svg>`)

async function draw(svg, size, path) {
  mkdirSync(dirname(path), { recursive: true })
  const drawing = sharp(Buffer.from(svg), { density: 288 }).resize(size)
  await drawing.png({ palette: true, quality: 95 }).toFile(path)
}

async function drawForAndroid(resources) {
  // Those of the template would come before the app's own.
  for (const folder of readdirSync(resources))
    if (/^drawable(-land|-port|$)/.test(folder)) rmSync(`${resources}/${folder}/splash.png`, { force: true })

  const pictures = {
    'mipmap/ic_launcher': [48, withCorners(29)],
    'mipmap/ic_launcher_round': [48, withCorners(64)],
    'mipmap/ic_launcher_background': [108, ground],
    'mipmap/ic_launcher_foreground': [108, face],
    'drawable/ic_notification': [24, read('phone/notification.svg')],
    // Android shows a circle of two thirds of it.
    'drawable/splash': [288, start(0.66)],
  }
  for (const [density, scale] of Object.entries({ mdpi: 1, hdpi: 1.5, xhdpi: 2, xxhdpi: 3, xxxhdpi: 4 }))
    for (const [name, [size, svg]] of Object.entries(pictures))
      await draw(svg, size * scale, `${resources}/${name.replace('/', `-${density}/`)}.png`)
}

async function drawForIos(assets) {
  await draw(withCorners(0), 1024, `${assets}/AppIcon.appiconset/AppIcon-512@2x.png`)
  const picture = `${assets}/Splash.imageset/splash-2732x2732`
  // The waiting circle turns in the middle of the screen.
  await draw(start(0.23, 45, '<rect width="128" height="128" fill="#dbe9ff"/>'), 2732, `${picture}.png`)
  for (const copy of [1, 2]) copyFileSync(`${picture}.png`, `${picture}-${copy}.png`)
}

/** Each sync runs once for every platform, browsers included. */
const { CAPACITOR_PLATFORM_NAME: synced } = process.env
const isMeant = (platform) => existsSync(platform) && (!synced || synced === platform)
if (isMeant('android')) await drawForAndroid('android/app/src/main/res')
if (isMeant('ios')) await drawForIos('ios/App/App/Assets.xcassets')
