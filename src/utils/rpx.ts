/** Design units, 750 to the screen's width, for an inline style; 1 rem is 100 units (see styles/base.css). */
export const rpx = (units: number) => (units ? `${+(units / 100).toFixed(4)}rem` : '0')

/** Every "rpx" of a style: the build does it to the style sheets, components do it to sizes that they are handed. */
export const rpxToRem = (style: string) =>
  style.replace(/(-?\d*\.?\d+)rpx\b/g, (_, units: string) => rpx(Number(units)))
