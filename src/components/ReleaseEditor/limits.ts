/** Counted in 16-bit units, as the server does. */
export const titleMaxLength = 25
export const contentMaxLength = 1000
