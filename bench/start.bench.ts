import {join} from 'node:path'
import type {Page} from 'playwright-core'
import {openWorld} from '../e2e/app.ts'
import {openLastingBrowser} from '../e2e/browser.ts'
import {StoredTree} from '../packages/components/src/model/store/StoredTree.ts'
import {exportWeb} from '../scripts/exportWeb.ts'
import {serveWeb} from '../scripts/serveWeb.ts'
import {createHeavyState} from './heavyUser.ts'
import {median, type Ratio} from './ratio.ts'

const slowdown = 4
const starts = 11
const coldStarts = 3

/** Runs in the page: keeps when the first text was painted, counted from the page's request. */
const noteFirstScreen = () => {
  const observer = new PerformanceObserver(list => {
    if (!document.getElementById('root')?.innerText.trim()) return
    const [paint] = list.getEntries()
    if (paint) Object.assign(globalThis, {firstScreenAt: paint.startTime})
  })
  observer.observe({buffered: true, type: 'largest-contentful-paint'})
}

const timeStart = async (page: Page, address: string) => {
  // Another host's page has another process, with no memory to tidy up.
  await page.goto(`${address.replace('localhost', '127.0.0.1')}/metadata.json`)
  await page.goto(address)
  const mark = await page.waitForFunction(() => Reflect.get(globalThis, 'firstScreenAt'))
  return Number(await mark.jsonValue())
}

type Entries = [string, string | null][]

/** Runs in the page: changes what the app has stored and answers all of it. */
const changeEntries = async (changes: Entries) => {
  const answerOf = <Result>(request: IDBRequest<Result>) =>
    new Promise<Result>((resolve, reject) => {
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })
  const database = await answerOf(indexedDB.open('root'))
  const entries = database.transaction('entries', 'readwrite').objectStore('entries')
  for (const [key, text] of changes) {
    if (text === null) entries.delete(key)
    else entries.put(text, key)
  }
  const [keys, texts] = [await answerOf(entries.getAllKeys()), await answerOf(entries.getAll())]
  database.close()
  return keys.map((key, index): [string, string] => [String(key), texts[index]])
}

/** Puts the heavy user's chats, profiles and events beside what the app itself has stored. */
const makeHeavy = async (page: Page) => {
  const tree = new StoredTree(await page.evaluate(changeEntries, []), place => {
    throw new Error(`The app's own state could not be read at ${place}`)
  })
  const state = {...tree.value}
  for (const [slice, heavy] of Object.entries(createHeavyState())) {
    state[slice] = {...Object(state[slice]), ...heavy}
  }
  const stored = await page.evaluate(changeEntries, [...tree.update(state)])
  return stored.reduce((sum, [, text]) => sum + text.length, 0) / 1_000_000
}

export const measure = async (): Promise<Ratio[]> => {
  const app = await serveWeb(await exportWeb('e2e'))
  const bare = await serveWeb(await exportWeb('e2e', join(import.meta.dirname, 'barePage')))
  process.env.APP_URL = app.address
  const world = await openWorld(openLastingBrowser)
  try {
    const page = await world.openPhone('/', {signedInAs: '+12025550101'})
    await page.getByRole('tab', {name: 'Members'}).waitFor()
    await page.waitForTimeout(1000)
    // Beside the app, so that it doesn't write meanwhile.
    await page.goto(`${app.address}/favicon.ico`)
    const megabytes = await makeHeavy(page)

    await page.context().addInitScript(noteFirstScreen)
    const session = await page.context().newCDPSession(page)
    await session.send('Emulation.setCPUThrottlingRate', {rate: slowdown})
    const cold: number[] = []
    for (let count = 0; count < coldStarts; count++) {
      await session.send('Network.clearBrowserCache')
      cold.push(await timeStart(page, app.address))
    }
    const times: {app: number[]; bare: number[]} = {app: [], bare: []}
    for (let count = 0; count < starts; count++) {
      times.bare.push(await timeStart(page, bare.address))
      times.app.push(await timeStart(page, app.address))
    }
    const [appTime, bareTime] = [median(times.app), median(times.bare)]
    return [
      {
        atMost: 1.2,
        detail: `${appTime.toFixed(0)} ms against ${bareTime.toFixed(0)} ms, the processor slowed ${slowdown} times; after an update, with no script kept, ${median(cold).toFixed(0)} ms`,
        // Of neighbouring starts, as other work on the machine comes and goes.
        ratio: median(times.app.map((time, count) => time / times.bare[count]!)),
        what: `a later start to the first screen with ${megabytes.toFixed(0)} MB stored, against a bare page of the same libraries`,
      },
    ]
  } finally {
    await world.close()
    app.stop()
    bare.stop()
  }
}
