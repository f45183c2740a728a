/** What the drawn pictures of the sample world share. */

export const round = 'stroke-linecap="round" stroke-linejoin="round"'

export const repeat = (count: number, draw: (index: number) => string) =>
  Array.from({length: count}, (_, index) => draw(index)).join('')
