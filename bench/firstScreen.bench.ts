import {join} from 'node:path'
import type {Page} from 'playwright-core'
import {openWorld} from '../e2e/app.ts'
import {samplePeople} from '../packages/emulators/src/world/samplePeople.ts'
import {capture, offline, root} from '../scripts/run.ts'
import {serveWeb} from '../scripts/serveWeb.ts'
import type {Ratio} from './ratio.ts'

/** Only a page built for development knows the names of its modules. */
const exportNamedModules = async () => {
  const folder = join(root, '.cache', 'web-modules')
  const {output, status} = await capture(
    'expo',
    ['export', '--dev', '--platform', 'web', '--output-dir', folder],
    {
      cwd: join(root, 'packages/app'),
      env: {CI: '1', EXPO_PUBLIC_BUILD_VARIANT: 'e2e', ...offline},
    },
  )
  if (status !== 0) throw new Error(`The page could not be bundled:\n${output}`)
  return folder
}

/** Runs in the page: keeps what has run at the moment when there is something to see. */
const noteFirstScreen = () => {
  type Modules = Map<number, {isInitialized: boolean; verboseName?: string}>
  const observer = new MutationObserver(() => {
    if (!document.getElementById('root')?.innerText.trim()) return
    observer.disconnect()
    const load: {getModules?: () => Modules} = Reflect.get(globalThis, '__r')
    const names = [...(load.getModules?.().values() ?? [])]
      .filter(({isInitialized}) => isInitialized)
      .map(({verboseName}) => verboseName ?? '')
    Object.assign(globalThis, {firstScreenModules: names})
  })
  observer.observe(document, {characterData: true, childList: true, subtree: true})
}

const readOwnModules = async (page: Page) => {
  await page.waitForFunction(() => 'firstScreenModules' in globalThis)
  const names: string[] = await page.evaluate(() => Reflect.get(globalThis, 'firstScreenModules'))
  return names.filter(name => /\.tsx?$/.test(name) && !name.includes('node_modules'))
}

/** "navigation 30, store 15": the places that most of them come from. */
const describe = (names: string[]) => {
  const counts = new Map<string, number>()
  for (const name of names) {
    const place =
      name
        .split('/')
        .slice(0, -1)
        .join('/')
        .replace(/.*src\/(features\/)?/, '') || 'app'
    counts.set(place, (counts.get(place) ?? 0) + 1)
  }
  return [...counts]
    .sort(([, a], [, b]) => b - a)
    .slice(0, 8)
    .map(([place, count]) => `${place} ${count}`)
    .join(', ')
}

export const measure = async (): Promise<Ratio[]> => {
  const site = await serveWeb(await exportNamedModules())
  process.env.APP_URL = site.address
  const world = await openWorld()
  try {
    const page = await world.openPhone()
    await page.context().addInitScript(noteFirstScreen)
    await page.reload()
    const visitor = await readOwnModules(page)

    const {email, password} = samplePeople.leader
    const query = new URLSearchParams({email, password, redirect: '/home'})
    await page.goto(`${site.address}/signin?${query}`)
    await page.waitForURL('**/topics/**')
    await page.reload()
    const member = await readOwnModules(page)

    const line = (what: string, names: string[]) => ({
      atMost: 200,
      detail: describe(names),
      ratio: names.length,
      what,
    })
    return [
      line('own modules that run before a visitor’s first screen', visitor),
      line('own modules that run before a member’s first screen', member),
    ]
  } finally {
    await world.close()
    site.stop()
  }
}
