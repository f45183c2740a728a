import type {Page} from 'playwright-core'
import {median, type Ratio} from './ratio.ts'
import {withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

/** Milliseconds from a press to the next frame. */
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

/** `atMost` in ms: 200 feels immediate; lower where a press does little. */
const presses = [
  {atMost: 200, testId: 'topic-joined-1', label: 'a chat'},
  {atMost: 200, testId: 'GroupNav_Members', label: 'the tab Members'},
  {atMost: 200, testId: 'GroupNav_Group', label: 'the tab Group'},
  {atMost: 150, testId: 'GroupNav_Events', label: 'the tab Events'},
  {atMost: 200, testId: 'TopNav_MyAccount', label: 'the account'},
  {atMost: 150, testId: 'TopNav_NotificationCenter', label: 'the notifications'},
  {atMost: 150, testId: 'TopNav_MyEvents', label: 'my events'},
]

/** Runs in the page: measures a constant amount of work, similar to that of a press. */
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

/** Time of the constant work on the phone that the limits are meant for. */
const phoneMs = 12

/** How much faster than that phone the page currently is. The speed of a machine varies. */
const readSpeed = async (page: Page) => phoneMs / (await page.evaluate(timeFixedWork))

/** Times of the first and second press in a newly opened app, converted to ms on the phone. */
const timePresses = async (page: Page, testId: string) => {
  const session = await page.context().newCDPSession(page)
  // Roughly the phone's speed. `readSpeed` corrects the rest.
  await session.send('Emulation.setCPUThrottlingRate', {rate: 4})
  // Warms up the JavaScript engine.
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

/** Uses medians, since a single press varies too much. */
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
        label: `Opening ${press.label}, relative to the limit of ${press.atMost} ms`,
      })
    }
    return ratios
  })
