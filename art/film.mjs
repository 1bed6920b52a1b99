/** The sample video. Run by itself it writes its pictures to standard output, one PNG after the other (see make.mjs). */
import { fileURLToPath } from 'node:url'
import sharp from 'sharp'
import { toy } from './goods.mjs'
import { withMascot } from './mascot.mjs'
import { dice, place, times } from './paint.mjs'
import { arms, halfFigure, somebody } from './people.mjs'
import { stage } from './places.mjs'
import { crowd } from './world.mjs'

const [width, height, rate, seconds] = [540, 960, 24, 6]
const idol = { hair: [330, 58, 76], eye: [212, 78, 54], back: 'twinTails', wears: 'crown', outfit: 'idol', fringe: 'tuft', cloth: [262, 58, 72], accent: [336, 74, 74], glasses: false } // prettier-ignore

/** `t` runs from 0 to 1; the song has twelve beats and ends as it began. */
function scene(t) {
  const beat = t * 12
  const turn = Math.sin(beat * Math.PI)
  const hop = Math.abs(turn)
  const blink = beat % 4 > 3.75
  const look = somebody(5, { ...idol, eyes: blink ? 'happy' : 'open', mouth: beat % 2 < 1 ? 'grin' : 'smile' })
  // One arm goes up while the other comes down, every second beat
  const lift = Math.max(0, Math.min(1, 0.5 + 1.6 * Math.sin((beat * Math.PI) / 2)))
  const pose = (share) => arms.hip.map((from, at) => from + (arms.cheer[at] - from) * share)
  const poses = [pose(lift), pose(1 - lift)]
  const luck = dice(8)
  const paper = times(40, () => {
    const [x, fall] = [luck.between(0, width), luck.between(0, 1)]
    const y = ((fall + t * 2) % 1) * (height + 40) - 20
    const colour = luck.pick(['#ff8fc0', '#8fb2ff', '#ffe08a', '#9ff0e0'])
    return `<rect width="12" height="7" rx="2" transform="translate(${x + Math.sin(t * 12.566 + fall * 9) * 14} ${y}) rotate(${fall * 360 + t * 720})" fill="${colour}"/>`
  })
  const bear = (x, hue, jump, lean) =>
    place(width * x, height * 0.735 - jump * 30, 1.15, toy(hue, ['happy', 'open']), lean)
  return `${stage(width, height, dice(3))}${place(width / 2, height * 0.4 - hop * 14, 1.65, halfFigure(look, { poses }), turn * 3)}
    ${bear(0.14, 110, hop, turn * 6)}${bear(0.86, 0, 1 - hop, turn * -6)}${paper}${crowd(width, height, dice(6), () => turn * 13)}`
}

export const film = {
  width,
  height,
  picture: (t) =>
    withMascot(`<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}">${scene(t)}</svg>`),
}

if (process.argv[1] === fileURLToPath(import.meta.url))
  for (let frame = 0; frame < rate * seconds; frame++)
    process.stdout.write(
      await sharp(Buffer.from(film.picture(frame / (rate * seconds))))
        .png({ compressionLevel: 1 })
        .toBuffer(),
    )
