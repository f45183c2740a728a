import {existsSync} from 'node:fs'
import {type BrowserContextOptions, chromium} from 'playwright-core'

const findChromium = () => {
  const folders = (process.env.PATH ?? '').split(':')
  const candidates = [
    process.env.CHROMIUM ?? '',
    ...folders.flatMap((folder: string) => [`${folder}/chromium`, `${folder}/google-chrome`]),
    '/Applications/Google Chrome.app/Contents/MacOS/Google Chrome',
  ]
  const found = candidates.find(file => file && existsSync(file))
  if (!found)
    throw new Error('No Chrome or Chromium found. Install one, or set CHROMIUM to its path.')
  return found
}

const phone = {height: 844, width: 390}

const launchOptions = () => ({
  args: [
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    // While the page is inspected, V8 would otherwise parse the whole script again at the first caught error.
    '--js-flags=--no-enable-lazy-source-positions',
  ],
  executablePath: findChromium(),
})

export const openBrowser = () => chromium.launch(launchOptions())

export const phoneContext = (options: BrowserContextOptions = {}): BrowserContextOptions => ({
  hasTouch: true,
  locale: 'en-US',
  viewport: phone,
  ...options,
})
