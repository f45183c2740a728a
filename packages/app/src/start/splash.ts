/** A browser shows no launch picture. */
export const keepSplash = () => undefined
export const hideSplash = () => undefined
