/** Hides an element but keeps its space. Also hides it from keyboards and screen readers. Web only. */
export const hiddenStyle = {visibility: 'hidden'}
