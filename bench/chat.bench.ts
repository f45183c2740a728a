import type {Page} from 'playwright-core'
import {dispatch} from '../e2e/store.ts'
import {compareTimes, median, type Ratio} from './ratio.ts'
import {withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

const rounds = 4
/** Buttons ignore a second press within a second. */
const pause = 1100

type Chat = {name: string; threadId: string}
const quiet: Chat = {name: 'Coffee afterwards', threadId: 'sample-coffee'}
const busy: Chat = {name: 'Introductions', threadId: 'sample-hello'}

const message = (content: string, createdAt: number) => ({
  content,
  createdAt,
  ownerId: 'sample-neighbour-01',
})

/** Milliseconds, from the press if there is one, to the picture that shows the text. */
const timeUntil = (page: Page, text: string, pressed?: string) =>
  page.evaluate(
    async ({pressed, text}) => {
      const start = performance.now()
      if (pressed) document.querySelector<HTMLElement>(pressed)?.click()
      const isThere = () =>
        [...document.querySelectorAll('[data-testid^=message-]')].some(row =>
          row.textContent.includes(text),
        )
      while (!isThere()) await new Promise(resolve => requestAnimationFrame(resolve))
      return performance.now() - start
    },
    {pressed, text},
  )

const goBack = async (page: Page) => {
  await page.waitForTimeout(pause)
  await page.getByTestId('Chat_Back').click()
  await page.getByTestId('topic-joined-1').waitFor()
  await page.waitForTimeout(pause)
}

const markRow = async (page: Page, {name, threadId}: Chat) => {
  const row = page.locator('[data-testid^=topic-joined-]').filter({hasText: name})
  await row.evaluate((element, id) => element.setAttribute('data-row', id), threadId)
  return `[data-row="${threadId}"]`
}

/** Opens the chat once, so that it is followed, and then lets the device hold so many messages. */
const hold = async (page: Page, chat: Chat, count: number) => {
  await page.locator(await markRow(page, chat)).click()
  await page.getByTestId('Chat_MessageInput').waitFor()
  await page.waitForTimeout(pause)
  const now = Date.now()
  const messages = Object.fromEntries(
    Array.from({length: count}, (_, index) => [
      `held-${index}`,
      message(index === 0 ? 'The newest of all' : `Held ${index}`, now - index * 1000),
    ]),
  )
  const payload = {messages, threadId: chat.threadId, unreadMessageTimestamps: []}
  await dispatch(page, {payload, type: 'threads/ACTION_BULK_ADD_MESSAGES'})
  await goBack(page)
}

/** Milliseconds until the open chat shows what somebody else has written. */
const hear = async (page: Page, {threadId}: Chat, text: string) => {
  const start = await page.evaluate(() => performance.now())
  const payload = {message: message(text, Date.now()), messageId: `heard-${text}`, threadId}
  await dispatch(page, {payload, type: 'threads/ACTION_ADD_MESSAGE_UNSORTED'})
  await timeUntil(page, text)
  return (await page.evaluate(() => performance.now())) - start
}

export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const page = await app.openPhone('/topics/sample-runners', {signedInAs: '+12025550102'})
    await page.getByText(busy.name).first().waitFor()
    await page.waitForTimeout(3000)
    await hold(page, quiet, 100)
    await hold(page, busy, 10_000)
    const opened: Record<string, number[]> = {[busy.threadId]: [], [quiet.threadId]: []}
    const heard: Record<string, number[]> = {[busy.threadId]: [], [quiet.threadId]: []}
    let newest = {[busy.threadId]: 'The newest of all', [quiet.threadId]: 'The newest of all'}
    for (let round = 0; round < rounds; round += 1) {
      for (const chat of [quiet, busy]) {
        const {threadId} = chat
        const row = await markRow(page, chat)
        opened[threadId]?.push(await timeUntil(page, newest[threadId] ?? '', row))
        await page.waitForTimeout(pause)
        const text = `Heard in ${chat.name}, ${round}`
        heard[threadId]?.push(await hear(page, chat, text))
        newest = {...newest, [threadId]: text}
        await goBack(page)
      }
    }
    const compare = (times: typeof opened) =>
      compareTimes(median(times[busy.threadId] ?? []), median(times[quiet.threadId] ?? []))
    return [
      {
        ...compare(opened),
        atMost: 1.5,
        what: 'opening a chat that holds 10,000 messages, after 100',
      },
      {
        ...compare(heard),
        atMost: 2,
        what: 'one new message in a chat that holds 10,000, after 100',
      },
    ]
  })
