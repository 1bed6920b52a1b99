/*
 * Converts rpx lengths with `rpxToRem`, in the values of declarations and the parameters of
 * at-rules such as media queries.
 */
import type { Plugin } from 'postcss'
import { rpxToRem } from '../src/utils/rpx.ts'

export const rpx = (): Plugin => ({
  postcssPlugin: 'rpx',
  Declaration(declaration) {
    if (declaration.value.includes('rpx')) declaration.value = rpxToRem(declaration.value)
  },
  AtRule(rule) {
    if (rule.params.includes('rpx')) rule.params = rpxToRem(rule.params)
  },
})
