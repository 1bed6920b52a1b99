// Draws every picture of the app: `node art/make.mjs` writes public/static, the icon set and the local backend's pictures.
// The sample video was joined by hand and needs ffmpeg:
//   node art/film.mjs | ffmpeg -f image2pipe -framerate 24 -i - -c:v libx264 -preset veryslow -crf 30 \
//     -pix_fmt yuv420p -movflags +faststart server/pictures/video-01.mp4
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import gifenc from 'gifenc'
import { format, resolveConfig } from 'prettier'
import sharp from 'sharp'
import { clubPictures } from './clubs.mjs'
import { film } from './film.mjs'
import { iconPictures, icons } from './icons.mjs'
import { circling, hopping } from './loading.mjs'
import { levelBadge } from './levelBadge.mjs'
import { withMascot } from './mascot.mjs'
import { scenes } from './scenes.mjs'
import { worldPictures } from './world.mjs'

const art = dirname(fileURLToPath(import.meta.url))
const target = join(art, '../public/static')

function write(path, data) {
  const file = join(target, path)
  mkdirSync(dirname(file), { recursive: true })
  writeFileSync(file, data)
}

async function writePng(path, svg, width) {
  const drawing = sharp(Buffer.from(svg), { density: 288 })
  const { width: own } = await sharp(Buffer.from(svg)).metadata()
  write(
    path,
    await drawing
      .resize(width ?? own)
      .png({ palette: true, quality: 92, effort: 10 })
      .toBuffer(),
  )
}

const minify = (svg) => svg.replace(/\n\s*/g, '')

// The line icons
const iconsFile = join(art, '../src/components/AppIcon/icons.ts')
const entries = Object.entries(icons).map(([name, markup]) => {
  const [, d, width] = /^<path d="([^"]+)"(?: stroke-width="(.+)")?\/>$/.exec(markup)
  return `${name}: { d: '${d}'${width ? `, 'stroke-width': ${width}` : ''} },`
})
const settings = { ...(await resolveConfig(iconsFile)), parser: 'typescript' }
const iconsModule = `// Drawn in art/icons and written by "npm run art": what is changed here is lost with its next run.
const drawings = {${entries.join('\n')}} as const

/** Two drawings go by a second name, which share sheets use. */
export const icons = { ...drawings, 'edit-outline': drawings.edit, delete: drawings.trash }

export type IconName = keyof typeof icons`
writeFileSync(iconsFile, await format(iconsModule, settings))

for (const [path, svg] of Object.entries({ ...iconPictures, ...scenes, ...clubPictures }))
  await writePng(`images/${path}.png`, svg)

// The drawn pictures: each source says its size; empty states stay vectors, but for two that have other addresses
const emptyPictures = { 'empty/posts': 'none-list', 'empty/default': 'profileIcon/EmptyStateNotification' }
const source = (path) => withMascot(readFileSync(join(art, 'images', `${path}.svg`), 'utf8'))
for (const file of readdirSync(join(art, 'images'), { recursive: true })) {
  if (!file.endsWith('.svg') || file === 'logo.svg') continue
  const path = file.slice(0, -4)
  if (path in emptyPictures) await writePng(`images/${emptyPictures[path]}.png`, source(path), 480)
  else if (path.startsWith('empty/')) write(`images/${file}`, minify(source(path)))
  else await writePng(`images/${path}.png`, source(path))
}
for (const path of ['check-in/avatar', 'defaultAvatar']) await writePng(`images/${path}.png`, source('headImg'))
await writePng('images/order/WeChat.png', source('login/wxChat'))
await writePng('images/cicrcle/no_data.png', source('empty/search'), 480)
for (const size of [72, 102, 1024]) await writePng(`images/logo/${size}x${size}.png`, source('logo'), size)
await writePng('logo.png', source('logo'), 256)

// A leader's level: the colours warm up on the way to the top.
for (let level = 1; level <= 10; level++) write(`images/level/leader-${level}.svg`, levelBadge(level))

// The animations. A gif's pixels are all or nothing: the rim is mixed with a pale blue that suits white and tinted pages.
const matte = [238, 243, 254]
async function writeGif(path, frame, count, delay, colours) {
  const frames = await Promise.all(
    Array.from({ length: count }, (_, index) =>
      sharp(Buffer.from(frame(index / count)))
        .raw()
        .toBuffer({ resolveWithObject: true }),
    ),
  )
  for (const { data } of frames)
    for (let at = 0; at < data.length; at += 4) {
      const alpha = data[at + 3] / 255
      for (let channel = 0; channel < 3; channel++)
        data[at + channel] = alpha < 0.5 ? 0 : Math.round(data[at + channel] * alpha + matte[channel] * (1 - alpha))
      data[at + 3] = alpha < 0.5 ? 0 : 255
    }
  const { width, height } = frames[0].info
  const seen = Buffer.concat(frames.map(({ data }) => data.filter((_, at) => data[at | 3])))
  const palette = gifenc.quantize(seen, colours - 1)
  const transparentIndex = palette.length
  const gif = gifenc.GIFEncoder()
  for (const [index, { data }] of frames.entries()) {
    const pixels = gifenc.applyPalette(data, palette)
    for (let at = 0; at < pixels.length; at++) if (!data[at * 4 + 3]) pixels[at] = transparentIndex
    gif.writeFrame(pixels, width, height, {
      palette: index ? undefined : [...palette, matte],
      transparent: true,
      transparentIndex,
      delay,
      dispose: 2,
    })
  }
  gif.finish()
  write(path, gif.bytes())
}
await writeGif('images/common/pellu-loading.gif', hopping, 20, 60, 64)
await writeGif('images/refresh.gif', circling, 16, 60, 64)

// The pictures of the local backend's people
const world = join(art, '../server/pictures')
mkdirSync(world, { recursive: true })
const cover = { name: 'video-01.webp', width: film.width, height: film.height, svg: film.picture(0.04) }
const pictures = [...worldPictures(), cover]
await Promise.all(
  pictures.map(async ({ name, svg }) => {
    const draw = (quality) => sharp(Buffer.from(svg)).webp({ quality, effort: 6 }).toBuffer()
    const fine = await draw(78)
    writeFileSync(join(world, name), fine.length > 46_000 ? await draw(60) : fine)
  }),
)
// Of all that lie there: the proof of payment is a photo, and nobody draws it.
const photos = readdirSync(world).filter((name) => name.endsWith('.webp'))
const sizeOf = async (name) => {
  const { width, height } = await sharp(join(world, name)).metadata()
  return [name, [width, height]]
}
const sizes = Object.fromEntries(await Promise.all(photos.sort().map(sizeOf)))
writeFileSync(join(world, 'sizes.json'), await format(JSON.stringify(sizes), { parser: 'json', printWidth: 120 }))
