import type {Page} from 'playwright-core'
import {exportWeb} from '../scripts/exportWeb.ts'
import {median, type Ratio} from './ratio.ts'
import {withApp} from './withApp.ts'

const slowdown = 4
const scrollTime = 2500

/** Runs in the page: scrolls the list at a constant speed and checks every frame. */
const scroll = async (scrollTime: number) => {
  const list = document.querySelector('[data-testid=speedList]')
  const content = [...(list?.querySelectorAll('*') ?? [])].find(
    ({clientHeight, scrollHeight}) => scrollHeight > 10 * clientHeight && clientHeight > 0,
  )
  if (!list || !content) throw new Error('The page has no long list')
  const {height, left, top} = list.getBoundingClientRect()
  const isBlankAt = (y: number) =>
    !document.elementFromPoint(left + 20, top + y)?.closest('[data-testid=speedRow]')
  const nextFrame = () => new Promise<number>(resolve => requestAnimationFrame(resolve))
  let blanks = 0
  let frames = 0
  const start = await nextFrame()
  for (let now = start; now < start + scrollTime; now = await nextFrame()) {
    if (isBlankAt(30) || isBlankAt(height / 2) || isBlankAt(height - 30)) blanks += 1
    frames += 1
    // Three screens per second, like a flick with a finger.
    content.scrollTop = (now - start) * 1.7
  }
  content.scrollTop = 0
  return {blanks, frames}
}

type Scrolled = Awaited<ReturnType<typeof scroll>>

const scrollOnce = async (page: Page): Promise<Scrolled> => {
  // Waits until the list has finished rendering.
  await page.waitForTimeout(500)
  return page.evaluate(scroll, scrollTime)
}

const countRerenders = async (page: Page) => {
  await page.getByRole('button', {name: 'Change one'}).click()
  await page.waitForTimeout(500)
  await page.getByRole('button', {name: 'Count'}).click()
  return parseInt(await page.getByText('rows were drawn').innerText())
}

/** The variant that includes the gallery. */
const variant = 'alpha'

export const prepare = () => exportWeb(variant)

export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const page = await app.openPhone('/developer/controls?group=speed')
    await page.getByTestId('speedRow').first().waitFor()
    const session = await page.context().newCDPSession(page)
    await session.send('Emulation.setCPUThrottlingRate', {rate: slowdown})

    const runs = {avatars: [await scrollOnce(page)], plain: [] as Scrolled[]}
    const rerenders = {avatars: await countRerenders(page), plain: 0}
    for (let count = 0; count < 2; count++) {
      await page.getByRole('button', {name: 'Plain rows'}).click()
      runs.plain.push(await scrollOnce(page))
      rerenders.plain = await countRerenders(page)
      await page.getByRole('button', {name: 'Avatars'}).click()
      runs.avatars.push(await scrollOnce(page))
    }
    const framesOf = (list: Scrolled[]) => median(list.map(({frames}) => frames))
    const [avatars, plain] = [framesOf(runs.avatars), framesOf(runs.plain)]
    const blanks = Math.max(...runs.avatars.map(run => run.blanks))
    return [
      {
        atMost: 1,
        detail: `plain list: ${rerenders.plain}`,
        ratio: rerenders.avatars,
        label: 'Re-rendered rows when one of 1,000 users changes',
      },
      {
        detail: `${((avatars * 1000) / scrollTime).toFixed(0)} frames per second compared to ${((plain * 1000) / scrollTime).toFixed(0)}, with the CPU slowed down ${slowdown} times`,
        ratio: plain / avatars,
        label: 'Frame time when scrolling 1,000 avatars, compared to plain rows',
      },
      {
        atMost: 0,
        detail: `of ${avatars} frames`,
        ratio: blanks,
        label: 'Frames with blank rows when scrolling 1,000 avatars',
      },
    ]
  }, variant)
