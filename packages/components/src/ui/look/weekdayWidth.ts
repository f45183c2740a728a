/**
 * The width of a calendar's column: a seventh, rounded down. With more digits, React Native moves Saturdays to
 * the next row at some widths, because the rounded columns are wider than the row together.
 */
export const weekdayWidth = '14.285%'
