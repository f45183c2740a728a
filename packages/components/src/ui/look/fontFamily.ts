/** Browsers need a fallback until the web font has loaded. */
export const fontFamily = 'Roboto, system-ui, sans-serif'
