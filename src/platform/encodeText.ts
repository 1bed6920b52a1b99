/**
 * A value for an address. Half an emoji can't be encoded and is left out: older iPhones could cut a name in the middle of
 * one.
 */
export const encodeText = (value: string) => encodeURIComponent(value.replace(/\p{Surrogate}/gu, ''))
