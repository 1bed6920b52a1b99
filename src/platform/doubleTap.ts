/** For as long, in ms, a tap may be the second half of a double tap, and not meant for what has just come beneath the finger. */
export const doubleTap = 300
