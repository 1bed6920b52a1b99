import { randomInt } from 'node:crypto'

/** For records that open to whoever names them: a counted id is found within a few tries. */
export const secretId = () => randomInt(2 ** 47)
