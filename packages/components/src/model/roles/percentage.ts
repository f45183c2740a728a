/** Converts a stored fraction to a percentage. Rounds, because 0.07 * 100 isn't exactly 7. */
export const toPercentage = (fraction = 0) => Math.round(fraction * 100)
