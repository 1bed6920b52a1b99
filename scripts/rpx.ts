import type { Plugin } from 'postcss'

const sizes = /(-?\d*\.?\d+)rpx\b/g

/** Design units, 750 to the screen's width, become rem: 1 rem is 100 units (see styles/base.css). */
export const rpxToRem = (value: string) =>
  value.replace(sizes, (_, units: string) => (Number(units) ? `${+(Number(units) / 100).toFixed(4)}rem` : '0'))

export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (declaration.value.includes('rpx')) declaration.value = rpxToRem(declaration.value)
  },
  AtRule(rule) {
    if (rule.params.includes('rpx')) rule.params = rpxToRem(rule.params)
  },
})
