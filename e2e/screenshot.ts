/**
 * Takes a screenshot of the running app:
 *   npx node e2e/screenshot.ts /some/path picture.png [--dark] [--ja] [--tablet] [--full] [--wait=ms]
 *     [--as=+12025550101] signed in as this sample user
 * PORT and EMULATOR_PORT_OFFSET select the instance, as for `npm start`.
 */
import {openBrowser, phoneContext} from './browser.ts'
import {signInByPhone} from './signIn.ts'

const {env} = process
const [address = '/', file = 'screenshot.png'] = process.argv
  .slice(2)
  .filter(arg => !arg.startsWith('--'))
const has = (flag: string) => process.argv.includes(`--${flag}`)
const wait = Number(process.argv.find(arg => arg.startsWith('--wait='))?.slice(7) ?? 500)

const browser = await openBrowser()
const context = await browser.newContext(
  phoneContext({
    colorScheme: has('dark') ? 'dark' : 'light',
    locale: has('ja') ? 'ja-JP' : 'en-US',
    ...(has('tablet') && {viewport: {height: 1180, width: 820}}),
  }),
)
const person = process.argv.find(arg => arg.startsWith('--as='))?.slice(5)
if (person) {
  const session = await signInByPhone(person, 9099 + Number(env.EMULATOR_PORT_OFFSET ?? 0))
  await context.addInitScript(({key, value}) => localStorage.setItem(key, value), session)
}
const page = await context.newPage()
page.on('pageerror', error => console.log('page error:', error.message))
page.on('console', message => {
  if (message.type() === 'error') console.log('console:', message.text().slice(0, 500))
})
await page.goto(new URL(address, env.APP_URL ?? `http://localhost:${env.PORT ?? 8081}`).href)
await page.waitForFunction(
  () => (document.getElementById('root')?.innerText ?? '').length > 0,
  null,
  {
    timeout: 20_000,
  },
)
await page.waitForTimeout(wait)
if (has('full')) {
  // Content scrolls inside the app, so the viewport is enlarged to the height of the tallest scroll view.
  const height = await page.evaluate(() =>
    Math.max(...[...document.querySelectorAll('*')].map(element => element.scrollHeight)),
  )
  await page.setViewportSize({height: Math.min(height, 6000), width: page.viewportSize()!.width})
  await page.waitForTimeout(300)
}
await page.screenshot({path: file})
await browser.close()
