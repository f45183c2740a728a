/** Helpers for drawing the sample pictures as SVG. */

export const round = 'stroke-linecap="round" stroke-linejoin="round"'

export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({length: count}, (_, index) => draw(index)).join('')
