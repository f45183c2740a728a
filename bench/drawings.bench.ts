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

/** Runs in the page before the app: counts the components that are made and drawn again. */
const countDrawings = () => {
  let top: Fiber | undefined
  const known = new WeakSet<Fiber>()
  // The list of events goes on filling behind what is open, sooner or later.
  const isBehind = ({memoizedProps}: Fiber) => memoizedProps?.testID === 'Events_ScrollView'
  const countNew = (first?: Fiber): number => {
    let count = 0
    for (let fiber = first; fiber; fiber = fiber.sibling) {
      if (isBehind(fiber)) continue
      const isKnown = known.has(fiber) || (fiber.alternate && known.has(fiber.alternate))
      known.add(fiber)
      count += (isKnown || typeof fiber.type === 'string' ? 0 : 1) + countNew(fiber.child)
    }
    return count
  }
  const counted = {drawings: 0, readMade: () => countNew(top)}
  const visit = (first?: Fiber) => {
    for (let fiber = first; fiber; fiber = fiber.sibling) {
      const before = fiber.alternate
      if (!before) continue
      const hasWorked = (fiber.flags & 1) === 1
      if (hasWorked && typeof fiber.type !== 'string') counted.drawings += 1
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
  Object.assign(globalThis, {__REACT_DEVTOOLS_GLOBAL_HOOK__: hook, counted})
}

const readDrawings = (page: Page) =>
  page.evaluate(() => Number(Reflect.get(globalThis, 'counted').drawings))

/** Until nothing has come or gone for a second: lists take longer to fill on a busy machine. */
const waitForRest = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<void>(resolve => {
        const rest = () => {
          observer.disconnect()
          resolve()
        }
        let timer = setTimeout(rest, 1000)
        const observer = new MutationObserver(() => {
          clearTimeout(timer)
          timer = setTimeout(rest, 1000)
        })
        observer.observe(document.body, {childList: true, subtree: true})
      }),
  )

/** How many components the first picture of a chat is made of, and how many the whole. */
const openChat = async (page: Page) => {
  const readMade = () => page.evaluate(() => Number(Reflect.get(globalThis, 'counted').readMade()))
  await waitForRest(page)
  await readMade()
  // Which chat is on top, and what it holds, changes with the sample events.
  const first = await page
    .getByText('Introductions')
    .first()
    .evaluate(
      control =>
        new Promise<number>(resolve => {
          const observer = new MutationObserver(() => {
            if (!document.querySelector('[data-testid=Chat_Back]')) return
            observer.disconnect()
            resolve(Number(Reflect.get(globalThis, 'counted').readMade()))
          })
          observer.observe(document.body, {childList: true, subtree: true})
          if (control instanceof HTMLElement) control.click()
        }),
    )
  await waitForRest(page)
  return {all: first + (await readMade()), first}
}

/** What a large group has more than the sample one. */
const enlargeGroup = ({world: {database}}: App) => {
  const now = Date.now()
  const members = Object.fromEntries(
    Array.from({length: 600}, (_, id) => [
      `runner-${id}`,
      {
        fullName: `Runner ${id}`,
        joinTimestamp: now - id * 60_000_000,
        // Whoever has stayed away would leave the lists in the middle of it.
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
    await waitForRest(page)
  }
}

const countPresses = async (app: App) => {
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: leader.phoneNumber})
  await page.context().addInitScript(countDrawings)
  await page.reload()
  await page.getByTestId('topic-joined-1').waitFor()
  const countWhile = async (work: () => Promise<void>) => {
    const before = await readDrawings(page)
    await work()
    return (await readDrawings(page)) - before
  }
  // Lists go on filling for a while after they have opened.
  await openEachTab(page)
  await openEachTab(page)
  const round = await countWhile(() => openEachTab(page))
  const chat = await openChat(page)
  const field = page.getByTestId('Chat_MessageInput')
  await field.fill('Hello')
  await page.waitForTimeout(2000)
  const letters = await countWhile(() =>
    field.pressSequentially(' to everybody here', {delay: 100}),
  )
  await page.context().close()
  return {chat, letters, round}
}

const countInGroup = (prepare: (app: App) => void) =>
  withBackEnd(app => {
    prepare(app)
    return countPresses(app)
  })

export const count = () =>
  withPage(async (): Promise<Ratio[]> => {
    const [small, large] = await Promise.all([
      countInGroup(() => undefined),
      countInGroup(enlargeGroup),
    ])
    const compare = (what: string, few: number, many: number): Ratio => ({
      atMost: 1.2,
      detail: `${many} after ${few}`,
      ratio: many / few,
      what: `components drawn again ${what}, with 600 members and 300 events more`,
    })
    return [
      {
        atMost: 300,
        detail: `${small.round} by a round through all of them`,
        ratio: small.round / tabs.length,
        what: 'components drawn again by a press on a tab',
      },
      {
        atMost: 150,
        detail: `${small.chat.all} with its messages`,
        ratio: small.chat.first,
        what: 'components made before the frame of a chat is seen',
      },
      {
        atMost: 650,
        detail: 'with its three messages',
        ratio: small.chat.all,
        what: 'components made by opening a chat',
      },
      compare('by a round through the tabs', small.round, large.round),
      compare('while a message is typed', small.letters, large.letters),
    ]
  })
