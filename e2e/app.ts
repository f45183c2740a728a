import type {BrowserContextOptions, Locator, Page} from 'playwright-core'
import {startOnFreePorts} from '../packages/emulators/src/startOnFreePorts.ts'
import {openBrowser, phoneContext} from './browser.ts'
import {signInByPhone} from './signIn.ts'

/** Starts a browser and a back end with sample data in memory. */
export const openApp = async () => {
  const [browser, backEnd] = await Promise.all([openBrowser(), startOnFreePorts()])

  /** Opens a new browser context, signed in as one of the sample users if given. */
  const openPhone = async (
    path = '/',
    {signedInAs, ...options}: BrowserContextOptions & {signedInAs?: string} = {},
  ): Promise<Page> => {
    // Without the permission, the app would ask for it during a test.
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
        // Only once, so that signing out has an effect.
        if (localStorage.getItem('wasSignedIn')) return
        localStorage.setItem('wasSignedIn', 'true')
        localStorage.setItem(key, value)
      }, session)
    }
    const page = await context.newPage()
    // The default is too short on a busy machine.
    page.setDefaultTimeout(60_000)
    // Excludes the hidden paragraph that repeats a text for screen readers.
    const findText = page.getByText.bind(page)
    page.getByText = (...wanted) => findText(...wanted).and(page.locator(':not(p)'))
    page.on('pageerror', error => console.error('Error in the page:', error))
    await page.goto(new URL(path, process.env.APP_URL ?? 'http://localhost:8081').href)
    return page
  }

  return {
    ...backEnd,
    close: async () => {
      await browser.close()
      await backEnd.stop()
    },
    /** Closes all pages, whose pending requests would otherwise reach the sample data of the next test. */
    closePhones: () => Promise.all(browser.contexts().map(context => context.close())),
    openPhone,
  }
}

const lastTaps = new WeakMap<Page, {x: number; y: number}>()

/**
 * Taps like a user, who looks before tapping the same place again. The app treats two quick taps in one place
 * as a double tap.
 */
export const tap = async (target: Locator) => {
  const page = target.page()
  // Waits until the element is visible and has stopped moving.
  await target.tap({trial: true})
  const {height = 0, width = 0, x = 0, y = 0} = (await target.boundingBox()) ?? {}
  const place = {x: x + width / 2, y: y + height / 2}
  const last = lastTaps.get(page)
  if (last && Math.hypot(place.x - last.x, place.y - last.y) < 30) await page.waitForTimeout(600)
  await target.tap()
  lastTaps.set(page, place)
}

/** The visible elements with this test id: screens behind the current one stay in the DOM. */
export const control = (page: Page, testId: string) =>
  page.getByTestId(testId).filter({visible: true})

/** The topmost visible element with this test id, for example in a dialog. */
export const topControl = (page: Page, testId: string) => control(page, testId).last()

/** Presses a notification while the app is open. */
export const pressNotification = (page: Page, deepLink: string) =>
  page.evaluate(link => {
    const pressedNotification = {data: {deepLink: link}}
    navigator.serviceWorker.dispatchEvent(
      new MessageEvent('message', {data: {pressedNotification}}),
    )
  }, deepLink)
