export const fontFamily = 'Roboto'
