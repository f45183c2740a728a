/**
 * What takes its place without being drawn, read out or reached by keyboard. Phones don't know this
 * style.
 */
export const unseen = {visibility: 'hidden'}
