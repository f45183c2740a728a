import type {BrowserContextOptions, Locator, Page} from 'playwright-core'
import {startOnFreePorts} from '../packages/emulators/src/startOnFreePorts.ts'
import {openBrowser, phoneContext} from './browser.ts'
import {signInByPhone} from './signIn.ts'

/** A browser and a back end of one's own, with the sample world in memory. */
export const openApp = async () => {
  const [browser, backEnd] = await Promise.all([openBrowser(), startOnFreePorts()])

  /** A new phone, on which nobody or one of the sample people is signed in. */
  const openPhone = async (
    path = '/',
    {signedInAs, ...options}: BrowserContextOptions & {signedInAs?: string} = {},
  ): Promise<Page> => {
    // Most people let the app notify them; it would ask them in the middle of a flow.
    const context = await browser.newContext(
      phoneContext({permissions: ['notifications'], ...options}),
    )
    const given = {emulatorPortOffset: backEnd.portOffset}
    await context.addInitScript(
      launchArguments => Object.assign(globalThis, {launchArguments}),
      given,
    )
    if (signedInAs) {
      const session = await signInByPhone(signedInAs, backEnd.ports.auth)
      await context.addInitScript(({key, value}) => {
        // Only once: a sign-out on this phone holds.
        if (localStorage.getItem('wasSignedIn')) return
        localStorage.setItem('wasSignedIn', 'true')
        localStorage.setItem(key, value)
      }, session)
    }
    const page = await context.newPage()
    // A machine that does much else takes its time.
    page.setDefaultTimeout(60_000)
    // What is read aloud stands in the page once more, in a paragraph that nobody sees.
    const findText = page.getByText.bind(page)
    page.getByText = (...wanted) => findText(...wanted).and(page.locator(':not(p)'))
    page.on('pageerror', error => console.error('The page failed:', error))
    await page.goto(new URL(path, process.env.APP_URL ?? 'http://localhost:8081').href)
    return page
  }

  return {
    ...backEnd,
    close: async () => {
      await browser.close()
      await backEnd.stop()
    },
    /** Ends what phones still do: a world that is filled anew would get their late answers. */
    closePhones: () => Promise.all(browser.contexts().map(context => context.close())),
    openPhone,
  }
}

const lastTaps = new WeakMap<Page, {x: number; y: number}>()

/**
 * Presses with a finger, as on a phone. A person looks before they press the same place again; the app
 * takes two quick taps there for one.
 */
export const tap = async (target: Locator) => {
  const page = target.page()
  // Once it rests in view.
  await target.tap({trial: true})
  const {height = 0, width = 0, x = 0, y = 0} = (await target.boundingBox()) ?? {}
  const place = {x: x + width / 2, y: y + height / 2}
  const last = lastTaps.get(page)
  if (last && Math.hypot(place.x - last.x, place.y - last.y) < 30) await page.waitForTimeout(600)
  await target.tap()
  lastTaps.set(page, place)
}

/** What can be seen under that name: screens below the top one keep theirs. */
export const control = (page: Page, testId: string) =>
  page.getByTestId(testId).filter({visible: true})

/** Of several that can be seen, the one on top, such as a window's above the screen's. */
export const topControl = (page: Page, testId: string) => control(page, testId).last()
