/** What a refusal is about, where the app mends it by itself: the server says so in its sentence alone. */
const mentions = (word: string) => (reason: string) => reason.includes(word)

export const isAboutStock = mentions('库存')
export const isAboutCoupon = mentions('优惠')
