/** In lower windows, there is no space for a field between the header, a bar and the keyboard. */
export const minWindowHeight = 600
