/** So long the app waits for an answer, ms. In a crowded hall one may take that long, and whoever breaks off breaks what works. */
export const timeLimit = 30_000
