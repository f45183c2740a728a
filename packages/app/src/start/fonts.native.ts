/** The native projects hold the app's font. */
export const startFonts = () => undefined
