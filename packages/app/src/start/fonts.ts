import regular from '@fontsource/roboto/files/roboto-latin-400-normal.woff2'
import medium from '@fontsource/roboto/files/roboto-latin-500-normal.woff2'
import semibold from '@fontsource/roboto/files/roboto-latin-600-normal.woff2'
import bold from '@fontsource/roboto/files/roboto-latin-700-normal.woff2'
import {Asset} from 'expo-asset'

const cuts = {400: regular, 500: medium, 600: semibold, 700: bold}

/** Phones have the app's font in them; a browser fetches it. */
export const startFonts = () => {
  const style = document.createElement('style')
  style.textContent = Object.entries(cuts)
    .map(([weight, file]) => {
      const address = Asset.fromModule(file).uri
      return `@font-face{font-family:Roboto;font-weight:${weight};font-display:swap;src:url(${address}) format("woff2")}`
    })
    .join('')
  document.head.append(style)
}
