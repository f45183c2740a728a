/** A browser also needs to know what to draw with until the font has come. */
export const fontFamily = 'Roboto, system-ui, sans-serif'
