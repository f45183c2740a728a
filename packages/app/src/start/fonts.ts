import regular from '@fontsource/roboto/files/roboto-latin-400-normal.woff2'
import medium from '@fontsource/roboto/files/roboto-latin-500-normal.woff2'
import semibold from '@fontsource/roboto/files/roboto-latin-600-normal.woff2'
import bold from '@fontsource/roboto/files/roboto-latin-700-normal.woff2'
import {Asset} from 'expo-asset'

const cuts = {400: regular, 500: medium, 600: semibold, 700: bold}

/** A released page holds the addresses themselves; only a page in development has to look them up. */
const addressOf = (file: number | string) =>
  typeof file === 'string' ? file : Asset.fromModule(file).uri

/**
 * Phones have the app's font in them; a browser fetches it. Ends when texts have their final width.
 */
export const loadFonts = async () => {
  const style = document.createElement('style')
  style.textContent = Object.entries(cuts)
    .map(
      ([weight, file]) =>
        `@font-face{font-family:Roboto;font-weight:${weight};font-display:swap;src:url(${addressOf(file)}) format("woff2")}`,
    )
    .join('')
  document.head.append(style)
  await Promise.allSettled(
    Object.keys(cuts).map(weight => document.fonts.load(`${weight} 16px Roboto`)),
  )
}
