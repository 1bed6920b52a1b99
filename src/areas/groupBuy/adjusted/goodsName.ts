import { cutText } from '@/utils/cutText'

export const longestName = 25

const emoji = /[\u{1F000}-\u{1FAFF}\u{2600}-\u{27BF}]|\u{FE0F}|\u{200D}|\u{20E3}/gu

export const withoutEmoji = (name: string) => cutText(name.replace(emoji, ''), longestName)
