import type {Page} from 'playwright-core'
import {openWorld} from '../e2e/app.ts'
import {exportWeb} from '../scripts/exportWeb.ts'
import {serveWeb} from '../scripts/serveWeb.ts'
import type {Ratio} from './ratio.ts'

/**
 * Runs in the page: keeps the names of the modules in the order in which they ran. Only a page built
 * for development knows them, and tells them to whoever measures.
 */
const noteModules = () => {
  const names: string[] = []
  const timing = {
    beginEvent: (name: string) => void names.push(name.replace('JS_require_', '')),
    endEvent: () => undefined,
  }
  const keepOwn = () => {}
  let load: object | undefined
  Object.defineProperty(globalThis, '__r', {
    get: () => load,
    set: (given: object) => {
      load = given
      Object.defineProperty(given, 'Systrace', {get: () => timing, set: keepOwn})
    },
  })
  // The reloading of changed files looks at all that a module exports, which runs it.
  Object.defineProperty(globalThis, '__ReactRefresh', {get: () => undefined, set: keepOwn})
  const observer = new MutationObserver(() => {
    if (!document.getElementById('root')?.innerText.trim()) return
    observer.disconnect()
    Object.assign(globalThis, {firstScreenModules: [...names]})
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

/** What ran until the screen's own code began; the rest is the screen itself and its bars. */
const countBefore = (screen: RegExp, whose: string, names: string[]): Ratio => {
  const start = names.findIndex(name => screen.test(name))
  if (start < 0) throw new Error(`The first screen of a ${whose} has another file now.`)
  const before = names.slice(0, start)
  return {
    atMost: 200,
    detail: `${describe(before)}; then ${names.length - start} of the screen and its bars`,
    ratio: before.length,
    what: `own modules that run before a ${whose}’s first screen`,
  }
}

export const measure = async (): Promise<Ratio[]> => {
  const site = await serveWeb(await exportWeb('e2e', undefined, '--dev'))
  process.env.APP_URL = site.address
  const world = await openWorld()
  const readStart = async (signedInAs?: string) => {
    const page = await world.openPhone('/', {signedInAs})
    await page.waitForTimeout(2000)
    await page.context().addInitScript(noteModules)
    await page.reload()
    return readOwnModules(page)
  }
  try {
    return [
      countBefore(/\/LoginScreen\.tsx$/, 'visitor', await readStart()),
      countBefore(/features\/topics\//, 'member', await readStart('+12025550101')),
    ]
  } finally {
    await world.close()
    site.stop()
  }
}
