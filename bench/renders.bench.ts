import type {Page} from 'playwright-core'
import {openTopic} from '../packages/emulators/src/chat/openChat.ts'
import {saveEvent} from '../packages/emulators/src/events/saveEvent.ts'
import type {Ratio} from './ratio.ts'
import {type App, withBackEnd, withPage} from './withApp.ts'

export {prepare} from './withApp.ts'

const groupId = 'sample-runners'
const leader = {phoneNumber: '+12025550101', userId: 'sample-leader'}

type Fiber = {
  alternate?: Fiber
  child?: Fiber
  flags: number
  memoizedProps?: {testID?: string} | null
  sibling?: Fiber
  type: unknown
}

/** Runs in the page before the app: counts component mounts and re-renders through React's DevTools hook. */
const countRenders = () => {
  let top: Fiber | undefined
  const countedFibers = new WeakSet<Fiber>()
  // The event list keeps rendering rows in the background, at varying times.
  const isBehind = ({memoizedProps}: Fiber) => memoizedProps?.testID === 'Events_ScrollView'
  const countNew = (first?: Fiber): number => {
    let count = 0
    for (let fiber = first; fiber; fiber = fiber.sibling) {
      if (isBehind(fiber)) continue
      const isKnown =
        countedFibers.has(fiber) || (fiber.alternate && countedFibers.has(fiber.alternate))
      countedFibers.add(fiber)
      count += (isKnown || typeof fiber.type === 'string' ? 0 : 1) + countNew(fiber.child)
    }
    return count
  }
  const counter = {renders: 0, countMounted: () => countNew(top)}
  const visit = (first?: Fiber) => {
    for (let fiber = first; fiber; fiber = fiber.sibling) {
      const before = fiber.alternate
      if (!before) continue
      const hasRendered = (fiber.flags & 1) === 1
      if (hasRendered && typeof fiber.type !== 'string') counter.renders += 1
      if (fiber.child !== before.child) visit(fiber.child)
    }
  }
  const hook = {
    inject: () => 1,
    onCommitFiberRoot: (_: number, root: {current: Fiber}) => {
      top = root.current
      visit(top)
    },
    onCommitFiberUnmount: () => undefined,
    supportsFiber: true,
  }
  Object.assign(globalThis, {__REACT_DEVTOOLS_GLOBAL_HOOK__: hook, counter})
}

const readRenders = (page: Page) =>
  page.evaluate(() => Number(Reflect.get(globalThis, 'counter').renders))

/** Waits until the DOM hasn't changed for a second: rendering takes longer on a busy machine. */
const waitUntilIdle = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>(resolve => {
        const finish = () => {
          observer.disconnect()
          resolve()
        }
        let timer = setTimeout(finish, 1000)
        const observer = new MutationObserver(() => {
          clearTimeout(timer)
          timer = setTimeout(finish, 1000)
        })
        observer.observe(document.body, {childList: true, subtree: true})
      }),
  )

/** Number of components mounted for the first frame of a chat, and in total. */
const openChat = async (page: Page) => {
  const countMounted = () =>
    page.evaluate(() => Number(Reflect.get(globalThis, 'counter').countMounted()))
  await waitUntilIdle(page)
  await countMounted()
  // Opens a chat by name, since the order of the chats depends on the sample events.
  const first = await page
    .getByText('Introductions')
    .first()
    .evaluate(
      control =>
        new Promise<number>(resolve => {
          const observer = new MutationObserver(() => {
            if (!document.querySelector('[data-testid=Chat_Back]')) return
            observer.disconnect()
            resolve(Number(Reflect.get(globalThis, 'counter').countMounted()))
          })
          observer.observe(document.body, {childList: true, subtree: true})
          if (control instanceof HTMLElement) control.click()
        }),
    )
  await waitUntilIdle(page)
  return {all: first + (await countMounted()), first}
}

/** Adds members, events and topics to the sample group. */
const enlargeGroup = ({world: {database}}: App) => {
  const now = Date.now()
  const members = Object.fromEntries(
    Array.from({length: 600}, (_, id) => [
      `runner-${id}`,
      {
        fullName: `Runner ${id}`,
        joinTimestamp: now - id * 60_000_000,
        // Inactive members would be hidden during the test.
        lastActiveTimestamp: now,
        updatedAt: now - id,
      },
    ]),
  )
  database.write(
    Object.fromEntries(
      Object.entries(members).flatMap(([userId, member]) => [
        [`communityActiveMembers/${groupId}/${userId}`, member],
        [`communityMembers/${groupId}/${userId}`, member],
      ]),
    ),
  )
  for (let id = 0; id < 300; id += 1) {
    saveEvent(database, `event-${id}`, {
      communityId: groupId,
      isVisibleToPublic: true,
      name: `Run ${id}`,
      ownerId: leader.userId,
      timestamp: now + (id - 100) * 50_000_000,
    })
  }
  for (let id = 0; id < 100; id += 1) {
    const createdAt = now - id * 90_000_000
    openTopic(database, groupId, {
      createdAt,
      name: `Topic ${id}`,
      ownerId: leader.userId,
      userIds: [],
    })
  }
}

const tabs = ['Events', 'Feed', 'Members', 'Group', 'Topics']

const openEachTab = async (page: Page) => {
  for (const tab of tabs) {
    await page.getByTestId(`GroupNav_${tab}`).click()
    await waitUntilIdle(page)
  }
}

const countActions = async (app: App) => {
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: leader.phoneNumber})
  await page.context().addInitScript(countRenders)
  await page.reload()
  await page.getByTestId('topic-joined-1').waitFor()
  const countWhile = async (work: () => Promise<void>) => {
    const before = await readRenders(page)
    await work()
    return (await readRenders(page)) - before
  }
  // Twice, because lists keep rendering rows for a while after they have opened.
  await openEachTab(page)
  await openEachTab(page)
  const allTabs = await countWhile(() => openEachTab(page))
  const chat = await openChat(page)
  const field = page.getByTestId('Chat_MessageInput')
  await field.fill('Hello')
  // Waits until the chat has finished rendering.
  await page.waitForTimeout(2000)
  const typing = await countWhile(() => field.pressSequentially(' to everybody here', {delay: 100}))
  await page.context().close()
  return {chat, typing, allTabs}
}

const countInGroup = (prepare: (app: App) => void) =>
  withBackEnd(app => {
    prepare(app)
    return countActions(app)
  })

export const count = () =>
  withPage(async (): Promise<Ratio[]> => {
    const [small, large] = await Promise.all([
      countInGroup(() => undefined),
      countInGroup(enlargeGroup),
    ])
    const compare = (label: string, few: number, many: number): Ratio => ({
      atMost: 1.2,
      detail: `${many} compared to ${few}`,
      ratio: many / few,
      label: `Re-rendered components ${label}, with 600 more members and 300 more events`,
    })
    return [
      {
        atMost: 300,
        detail: `${small.allTabs} for all tabs`,
        ratio: small.allTabs / tabs.length,
        label: 'Re-rendered components per press on a tab',
      },
      {
        atMost: 150,
        detail: `${small.chat.all} including messages`,
        ratio: small.chat.first,
        label: 'Mounted components until the first frame of a chat',
      },
      {
        atMost: 650,
        detail: 'with three messages',
        ratio: small.chat.all,
        label: 'Mounted components of an open chat',
      },
      compare('when opening all tabs', small.allTabs, large.allTabs),
      compare('while typing a message', small.typing, large.typing),
    ]
  })
