/** A stored part of one as people write it: 0.07 is 7, not a little more. */
export const toPercentage = (fraction = 0) => Math.round(fraction * 100)
