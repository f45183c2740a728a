import {isDarkPalette, NewPalette} from '@/ui/look/palette'

/** Colour of the backdrop behind an overlay. */
export const backdropColor = '#0008'

/** In dark mode, the background colour would be invisible on the dimmed screen. */
export const sheetHandleColor = isDarkPalette ? NewPalette.grey[200] : NewPalette.bg
