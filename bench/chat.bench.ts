import type {Page} from 'playwright-core'
import {dispatch} from '../e2e/store.ts'
import {compareTimes, median, type Ratio} from './ratio.ts'
import {withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

const rounds = 4
/** In ms; buttons ignore a second press within a second. */
const pause = 1100

type Chat = {name: string; threadId: string}
const quiet: Chat = {name: 'Coffee afterwards', threadId: 'sample-coffee'}
const busy: Chat = {name: 'Introductions', threadId: 'sample-hello'}

const message = (content: string, createdAt: number) => ({
  content,
  createdAt,
  ownerId: 'sample-neighbour-01',
})

/** Milliseconds until a message with the text is rendered. Starts with a click on `pressed`, if given. */
const timeUntil = (page: Page, text: string, pressed?: string) =>
  page.evaluate(
    async ({pressed, text}) => {
      const start = performance.now()
      if (pressed) document.querySelector<HTMLElement>(pressed)?.click()
      const isRendered = () =>
        [...document.querySelectorAll('[data-testid^=message-]')].some(row =>
          row.textContent.includes(text),
        )
      while (!isRendered()) await new Promise(resolve => requestAnimationFrame(resolve))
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

/** Opens the chat once, so that the app subscribes to it, then adds `count` messages to the store. */
const openAndFill = async (page: Page, chat: Chat, count: number) => {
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

/** Milliseconds until the open chat shows a new message from somebody else. */
const receiveMessage = async (page: Page, {threadId}: Chat, text: string) => {
  const start = await page.evaluate(() => performance.now())
  const payload = {message: message(text, Date.now()), messageId: `received-${text}`, threadId}
  await dispatch(page, {payload, type: 'threads/ACTION_ADD_MESSAGE_UNSORTED'})
  await timeUntil(page, text)
  return (await page.evaluate(() => performance.now())) - start
}

export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const page = await app.openPhone('/topics/sample-runners', {signedInAs: '+12025550102'})
    await page.getByText(busy.name).first().waitFor()
    await page.waitForTimeout(3000)
    await openAndFill(page, quiet, 100)
    await openAndFill(page, busy, 10_000)
    const opened: Record<string, number[]> = {[busy.threadId]: [], [quiet.threadId]: []}
    const received: Record<string, number[]> = {[busy.threadId]: [], [quiet.threadId]: []}
    let newest = {[busy.threadId]: 'The newest of all', [quiet.threadId]: 'The newest of all'}
    for (let round = 0; round < rounds; round += 1) {
      for (const chat of [quiet, busy]) {
        const {threadId} = chat
        const row = await markRow(page, chat)
        opened[threadId]?.push(await timeUntil(page, newest[threadId] ?? '', row))
        await page.waitForTimeout(pause)
        const text = `Heard in ${chat.name}, ${round}`
        received[threadId]?.push(await receiveMessage(page, chat, text))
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
        label: 'Opening a chat with 10,000 messages, compared to 100',
      },
      {
        ...compare(received),
        atMost: 2,
        label: 'A new message in a chat with 10,000 messages, compared to 100',
      },
    ]
  })
