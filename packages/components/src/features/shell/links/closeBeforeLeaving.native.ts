/** A phone tells whatever is open of its back button. */
export const closeBeforeLeaving = (): (() => void) => () => undefined
