/**
 * A role in a shop, a society or a circle as its code; nothing for who has none. It comes as a number, as a text of a
 * query, as null, empty or -1, and 0 is the owner: `Number(null)` would hand over the shop.
 */
export const roleOf = (value: unknown) => (/^\d+$/.test(String(value)) ? Number(value) : undefined)
