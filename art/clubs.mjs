/** The faces of the sample clubs on the page that browses them, in its order. */
import { badgeBag, figureBox, latte, stand, tape, ticket } from './goods.mjs'
import { dice, place, star, times } from './paint.mjs'
import { halfFigure, somebody } from './people.mjs'
import { city, festival, print, sakura } from './places.mjs'

/**
 * All clubs are laid out in a box of 480 and shown at 144, so 10 units here come out as 3 pixels.
 */
const size = 480
const middle = (scale, inner, turn) => place(size / 2, size / 2, scale, inner, turn)
const person = (seed, wishes, poses) => place(size / 2, 250, 2.6, halfFigure(somebody(seed, wishes), { poses }))
/**
 * Squares of 42 on a grid of 46 leave gaps of 4. The columns run from -161 to 157 and the rows
 * from -138 to 134, which puts the heart around 0 0 as middle() needs.
 */
const pixelHeart = ['.##.##.', '#######', '#######', '.#####.', '..###..', '...#...']
  .map((row, y) => times(7, (x) => (row[x] === '#' ? `<path d="M${x * 46 - 161} ${y * 46 - 138}h42v42h-42z"/>` : '')))
  .join('')
/**
 * Seeds 8, 9 and 10 in turn; badgeBag steps its prints by the same remainder, so a person keeps
 * one background seed.
 */
const bagged = Array.from({ length: 12 }, (_, at) => somebody(8 + (at % 3)))

/**
 * The place in this list gives the file name and the dice seed: the first is club-1 with seed 31.
 * An entry put in between shifts both for those after it.
 */
const clubs = [
  [festival, middle(1, star(0, 0, 150))],
  [print, middle(1.25, figureBox(somebody(5, { wears: 'bow' }), '#c6b6ff'))],
  [print, `<g fill="#f17ba8">${middle(1, pixelHeart)}</g>`],
  [city, middle(1.3, ticket('#8f7be6', '午夜场'), -12)],
  [print, place(160, 280, 1.7, tape('#ffb3cd', '#f17ba8')) + place(330, 200, 1.7, tape('#a9c8ff', '#629bf0'))],
  [sakura, person(9, { outfit: 'yukata', wears: 'flower', back: 'buns' }, ['down', 'cheek'])],
  [print, middle(1.3, stand(somebody(14, { outfit: 'prince', wears: 'crown', back: 'short' }), true))],
  [print, person(23, { outfit: 'hoodie', wears: 'headphones', mouth: 'grin', back: 'bob' }, ['down', 'peace'])],
  [print, middle(1.25, latte())],
  [print, middle(0.82, badgeBag(bagged, '#ff9fc0', 3))],
]

export const clubPictures = Object.fromEntries(
  clubs.map(([where, inner], at) => [
    `group/club-${at + 1}`,
    `<svg xmlns="http://www.w3.org/2000/svg" width="144" height="144" viewBox="0 0 ${size} ${size}">${where(size, size, dice(at + 31))}${inner}</svg>`,
  ]),
)
