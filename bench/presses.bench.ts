import type {Page} from 'playwright-core'
import {median, type Ratio} from './ratio.ts'
import {withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

/** From the press to the next picture. */
const timePress = (page: Page, testId: string) =>
  page
    .getByTestId(testId)
    .filter({visible: true})
    .first()
    .evaluate(async control => {
      const start = performance.now()
      if (control instanceof HTMLElement) control.click()
      await new Promise(resolve => requestAnimationFrame(() => setTimeout(resolve)))
      return performance.now() - start
    })

/** Milliseconds that people take for "at once", or less where a press does little. */
const presses = [
  {atMost: 200, testId: 'topic-joined-1', what: 'a chat'},
  {atMost: 200, testId: 'GroupNav_Members', what: 'the tab Members'},
  {atMost: 200, testId: 'GroupNav_Group', what: 'the tab Group'},
  {atMost: 150, testId: 'GroupNav_Events', what: 'the tab Events'},
  {atMost: 200, testId: 'TopNav_MyAccount', what: 'the account'},
  {atMost: 150, testId: 'TopNav_NotificationCenter', what: 'the notifications'},
  {atMost: 150, testId: 'TopNav_MyEvents', what: 'my events'},
]

/** In the page: milliseconds for a piece of work that stays the same, of the kind that a press causes. */
const timeFixedWork = () => {
  const turns = Array.from({length: 5}, () => {
    const start = performance.now()
    const list = document.createElement('ul')
    const byName = new Map<string, {id: number; name: string}>()
    for (let id = 0; id < 2000; id += 1) {
      const item = {id, name: `part ${(id * 7919) % 2000}`}
      byName.set(item.name, {...item})
      const row = document.createElement('li')
      row.setAttribute('class', item.name)
      list.append(row)
    }
    list.title = [...byName.keys()].sort().join()
    return performance.now() - start
  })
  return turns.sort((one, other) => one - other)[2] ?? 0
}

/** What the fixed work takes on the phone that the limits are meant for. */
const phoneMs = 12

/** How many times as fast as that phone the page is at this moment: a machine's speed comes and goes. */
const readSpeed = async (page: Page) => phoneMs / (await page.evaluate(timeFixedWork))

/** The first press of an app that has just been opened, and the second, in milliseconds of the phone. */
const timePresses = async (page: Page, testId: string) => {
  const session = await page.context().newCDPSession(page)
  // About as slow as the phone. What the machine's speed still differs by is reckoned.
  await session.send('Emulation.setCPUThrottlingRate', {rate: 4})
  // The engine gets to know the work.
  await readSpeed(page)
  const times: number[] = []
  for (let turn = 0; turn < 2; turn += 1) {
    await page.waitForTimeout(1000)
    const before = await readSpeed(page)
    const time = await timePress(page, testId)
    await page.waitForTimeout(1000)
    times.push((time * (before + (await readSpeed(page)))) / 2)
    if (testId.startsWith('GroupNav')) await page.getByTestId('GroupNav_Topics').click()
    else await page.goBack()
  }
  await page.context().close()
  return times
}

/** One press alone tells more of the moment than of the app. */
export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const open = async () => {
      const page = await app.openPhone('/topics/sample-runners', {signedInAs: '+12025550101'})
      await page.getByTestId('topic-joined-1').waitFor()
      return page
    }
    const ratios: Ratio[] = []
    for (const press of presses) {
      const turns: number[][] = []
      for (const page of await Promise.all([open(), open(), open()])) {
        turns.push(await timePresses(page, press.testId))
      }
      const first = median(turns.map(([time = 0]) => time))
      const again = median(turns.map(([, time = 0]) => time))
      ratios.push({
        atMost: 1,
        detail: `${first.toFixed(0)} ms, then ${again.toFixed(0)}`,
        ratio: Math.max(first, again) / press.atMost,
        what: `opening ${press.what}, of ${press.atMost} ms`,
      })
    }
    return ratios
  })
