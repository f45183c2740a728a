/** False in a hidden browser tab. */
export const isInForeground = (): boolean => globalThis.document?.visibilityState !== 'hidden'
