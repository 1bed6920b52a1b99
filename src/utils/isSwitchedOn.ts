/** Servers say true in four ways. */
export const isSwitchedOn = (value: unknown) => [true, 1, '1', 'true'].some((one) => one === value)
