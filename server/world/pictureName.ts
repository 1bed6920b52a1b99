import { twoDigits } from '../../src/utils/dates'

/** The pictures of a kind are numbered from 1: "avatar-01.webp". */
export const pictureName = (kind: 'avatar' | 'goods' | 'post', number: number) => `${kind}-${twoDigits(number)}.webp`
