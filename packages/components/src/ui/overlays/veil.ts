import {isDarkPalette, NewPalette} from '@/ui/look/palette'

/** What dims the screen under an overlay. */
export const veilColor = '#0008'

/** The palette's own background would vanish on a veiled dark screen. */
export const sheetHandleColor = isDarkPalette ? NewPalette.grey[200] : NewPalette.bg
