import regular from '@fontsource/roboto/files/roboto-latin-400-normal.woff2'
import medium from '@fontsource/roboto/files/roboto-latin-500-normal.woff2'
import semibold from '@fontsource/roboto/files/roboto-latin-600-normal.woff2'
import bold from '@fontsource/roboto/files/roboto-latin-700-normal.woff2'
import {Asset} from 'expo-asset'

const fontFiles = {400: regular, 500: medium, 600: semibold, 700: bold}

/** Metro returns the URL in release builds, and an asset id in development. */
const getUrl = (file: number | string) =>
  typeof file === 'string' ? file : Asset.fromModule(file).uri

/**
 * Loads the web font. Resolves when it is ready, so that texts don't change their width. iOS and Android
 * builds include the font.
 */
export const loadFonts = async () => {
  const style = document.createElement('style')
  style.textContent = Object.entries(fontFiles)
    .map(
      ([weight, file]) =>
        `@font-face{font-family:Roboto;font-weight:${weight};font-display:swap;src:url(${getUrl(file)}) format("woff2")}`,
    )
    .join('')
  document.head.append(style)
  await Promise.allSettled(
    Object.keys(fontFiles).map(weight => document.fonts.load(`${weight} 16px Roboto`)),
  )
}
