const badges = Array.from({ length: 10 }, (_, index) => `/static/images/level/leader-${index + 1}.svg`)

/** The badge of a leader's level; of one that doesn't exist the first. */
export const getLevelBadge = (level: number | null | undefined) => badges[Number(level) - 1] ?? badges[0]!
