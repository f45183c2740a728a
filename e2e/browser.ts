import {existsSync} from 'node:fs'
import {mkdtemp, rm} from 'node:fs/promises'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
} from 'playwright-core'

const findChromium = () => {
  const folders = (process.env.PATH ?? '').split(':')
  const candidates = [
    process.env.CHROMIUM ?? '',
    ...folders.flatMap((folder: string) => [`${folder}/chromium`, `${folder}/google-chrome`]),
  ]
  const found = candidates.find(file => file && existsSync(file))
  if (!found) throw new Error('No Chromium found: install it, or name it in CHROMIUM.')
  return found
}

export const phone = {height: 844, width: 390}

const launchOptions = () => ({
  args: [
    '--disable-background-networking',
    '--disable-component-update',
    '--disable-sync',
    // An inspected page would parse its whole script again at the first caught error; nobody else's
    // page does.
    '--js-flags=--no-enable-lazy-source-positions',
  ],
  executablePath: findChromium(),
})

export type OpenedBrowser = Pick<Browser, 'close' | 'contexts' | 'newContext'>

export const openBrowser = (): Promise<OpenedBrowser> => chromium.launch(launchOptions())

/**
 * Everybody's browser keeps scripts compiled between two visits; that of a test, which forgets
 * everything, does not. Holds one phone only.
 */
export const openLastingBrowser = async (): Promise<OpenedBrowser> => {
  const folder = await mkdtemp(join(tmpdir(), 'browser-'))
  const contexts: BrowserContext[] = []
  return {
    close: async () => {
      await Promise.all(contexts.map(context => context.close()))
      await rm(folder, {force: true, recursive: true})
    },
    contexts: () => contexts,
    newContext: async options => {
      const context = await chromium.launchPersistentContext(folder, {
        ...launchOptions(),
        ...options,
      })
      contexts.push(context)
      return context
    },
  }
}

export const phoneContext = (options: BrowserContextOptions = {}): BrowserContextOptions => ({
  hasTouch: true,
  locale: 'en-US',
  viewport: phone,
  ...options,
})
