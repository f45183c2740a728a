import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {control, openApp, pressNotification} from './app.ts'

const [leader, member] = ['+12025550101', '+12025550102']
const topic = (name: string) => `/topics/sample-runners/sample-${name}`

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const openTwo = (path: string) =>
  Promise.all([leader, member].map(signedInAs => app.openPhone(path, {signedInAs}))) as Promise<
    [Page, Page]
  >
const field = (page: Page) => page.getByTestId('Chat_MessageInput')

/** Simulates the Enter key that confirms a Japanese word in an input method. */
const confirmComposition = (page: Page) =>
  field(page).evaluate(element => {
    const key = {bubbles: true, cancelable: true, isComposing: true, key: 'Enter'}
    element.dispatchEvent(new KeyboardEvent('keydown', key))
  })

test('a mention is completed from a few letters, arrives live, gets a reply, and links to the profile', async () => {
  const [maya, kenji] = await openTwo(topic('general'))
  await field(maya).pressSequentially('Hello @ken')
  await maya.getByRole('menuitem', {name: 'Kenji Morita'}).click()
  await field(maya).pressSequentially('and welcome')
  await field(maya).press('Enter')
  const bubble = kenji.getByText('Hello @Kenji Morita and welcome').first()
  await bubble.click({position: {x: 5, y: 5}})
  await kenji.getByText('Reply', {exact: true}).click()
  await field(kenji).fill('Thank you!')
  await field(kenji).press('Enter')
  await maya
    .getByTestId(/^message-/)
    .getByText('Thank you!')
    .waitFor()
  // The text for screen readers.
  await maya.locator('[aria-live]').getByText('Kenji Morita: Thank you!').waitFor()
  await bubble.getByText('@Kenji Morita').click()
  await kenji.waitForURL('**/members/**')
})

test("loading older messages doesn't move the visible ones", async () => {
  const page = await app.openPhone(topic('saturdays'), {signedInAs: member})
  await page.getByText('It always does.').last().waitFor()
  await page.mouse.move(200, 400)
  const getTops = async () =>
    new Map(
      await page.getByTestId(/^message-/).evaluateAll(rows =>
        rows.flatMap(row => {
          const top = Math.round(row.getBoundingClientRect().top)
          return top > 100 && top < 700 ? [[row.getAttribute('data-testid'), top] as const] : []
        }),
      ),
    )
  for (let turn = 0; turn < 80; turn++) {
    // A busy browser keeps scrolling for a while after the wheel event.
    const scrollEnd = page.evaluate(async () => {
      const scrollEvent = new Promise(resolve => {
        addEventListener('scrollend', resolve, {capture: true, once: true})
      })
      await Promise.race([scrollEvent, new Promise(resolve => setTimeout(resolve, 1000))])
    })
    await page.mouse.wheel(0, -400)
    await scrollEnd
    const before = await getTops()
    assert.notEqual(before.size, 0, 'The conversation shows a gap')
    await page.waitForTimeout(150)
    for (const [row, top] of await getTops()) {
      // Positions may be rounded by half a pixel.
      const distance = Math.abs(top - (before.get(row) ?? top))
      assert.ok(distance <= 1, `${row} moved by ${distance}`)
    }
    if (before.has('message-250')) return
  }
  assert.fail('The first message was never reached')
})

test('users with more unread messages than are loaded get back to the first one', async () => {
  const {database} = app.world
  const lastRead = 'messages/sample-runners/sample-saturdays/sample-saturdays-100/createdAt'
  const state = 'threadState/sample-member/sample-runners/sample-saturdays'
  database.write({[`${state}/lastReadTimestamp`]: database.read(lastRead)})
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: member})
  await page.getByRole('button', {name: /^Saturday routes.*\d\d/}).click()
  const jump = page.getByRole('button', {name: 'Jump to last read'})
  await jump.click()
  // Reappears when older messages have loaded.
  await jump.click()
  await page.waitForFunction(() => {
    const divider = document.querySelector('[aria-label="New messages"]')
    const top = divider?.getBoundingClientRect().top ?? 0
    return top > 100 && top < 700
  })
  assert.equal(await jump.count(), 0)
})

test('a reply is visible, even if the user has scrolled up before writing it', async () => {
  const page = await app.openPhone(topic('general'), {signedInAs: leader})
  await page.getByText('🎉🎉', {exact: true}).waitFor()
  await page.mouse.move(200, 400)
  await page.mouse.wheel(0, -400)
  await page.waitForTimeout(500)
  await field(page).fill('Lemon, please')
  await field(page).press('Enter')
  const reply = page.getByRole('article').filter({hasText: 'Lemon, please'})
  await reply.waitFor()
  // The list may still be scrolling.
  await page.waitForTimeout(1500)
  const [replyBox, fieldBox] = [await reply.boundingBox(), await field(page).boundingBox()]
  assert.ok(replyBox && fieldBox && replyBox.y + replyBox.height <= fieldBox.y)
})

test('a reaction appears and disappears for both users', async () => {
  const [maya, kenji] = await openTwo(topic('hello'))
  await maya.getByText('New in town').click()
  await maya.getByRole('button', {name: '❤️'}).click()
  const pill = (page: Page) => page.getByRole('button', {name: /^❤️?.*1/})
  await pill(kenji).waitFor()
  await pill(maya).click()
  await pill(kenji).waitFor({state: 'detached'})
  await pill(maya).waitFor({state: 'detached'})
})

test('the next tap selects another message after the selected one was deleted', async () => {
  const [maya, kenji] = await openTwo(topic('hello'))
  for (const text of ['Wrong topic', 'See you at the pier']) {
    await field(maya).fill(text)
    await field(maya).press('Enter')
  }
  const bubble = (page: Page, text: string) => page.getByRole('article').getByText(text)
  const reply = kenji.getByText('Reply', {exact: true})
  await bubble(kenji, 'Wrong topic').click()
  await reply.waitFor()
  await bubble(maya, 'Wrong topic').click()
  await maya.getByText('Delete', {exact: true}).click()
  await maya.getByRole('dialog').getByText('Delete', {exact: true}).click()
  await reply.waitFor({state: 'detached'})
  await bubble(kenji, 'See you at the pier').click()
  await reply.waitFor()
})

test("the reactions for a selected message are shown above its neighbours, which don't move", async () => {
  const page = await app.openPhone(topic('general'), {signedInAs: member})
  const selected = page.getByText('🎉🎉', {exact: true})
  const next = page.getByRole('button', {name: 'Photo', exact: true}).last()
  await next.waitFor()
  const place = await next.boundingBox()
  await selected.click()
  // A trial click fails if something covers the button.
  const more = page.getByRole('button', {name: 'More reactions'})
  await more.click({trial: true})
  assert.deepEqual(await next.boundingBox(), place)
  await more.click()
  await page.getByPlaceholder('Search emoji').waitFor()
})

test('the drawer works after a notification has covered an open list of reactions', async () => {
  const page = await app.openPhone(topic('general'), {signedInAs: member})
  await page.getByRole('button', {name: /^👍/}).first().click({delay: 900})
  await page.getByRole('dialog', {name: 'Reactions'}).waitFor()
  await pressNotification(page, '/members/sample-runners')
  await control(page, 'drawer-button').click()
  await control(page, 'discover-groups-button').click()
  await page.waitForURL('**/g')
})

test('two users vote, the results show both, and a deleted poll disappears for both', async () => {
  const [maya, kenji] = await openTwo(topic('coffee'))
  // The first response with the votes is delayed until after the votes.
  const votes = Promise.withResolvers<void>()
  let isFirst = true
  await maya.route('**/api-fetch', async route => {
    if (!isFirst || !route.request().postData()?.includes('pollId')) return route.continue()
    isFirst = false
    const response = await route.fetch()
    await votes.promise
    return route.fulfill({response})
  })
  await maya.clock.setSystemTime(Date.now() + 300_000)
  await maya.getByTestId('ChatFeatures_Polls').click()
  await maya.getByTestId('Polls_QuestionInput').fill('Where do we meet?')
  await maya.getByTestId('Polls_OptionInput-1').fill('At the pier')
  await maya.getByText('Add option').click()
  await maya.getByTestId('Polls_OptionInput-3').fill('At the café')
  await maya.getByText('Create', {exact: true}).click()
  await kenji.getByText('Where do we meet?').waitFor()
  await field(kenji).fill('Not at the café!')
  await field(kenji).press('Enter')
  // Later messages follow the poll, although the clock of its creator's device is fast.
  const placeOf = async (text: string) => (await maya.getByText(text).boundingBox())?.y ?? 0
  assert.ok((await placeOf('Not at the café!')) > (await placeOf('Where do we meet?')))
  for (const page of [kenji, maya]) await page.getByRole('checkbox', {name: 'At the pier'}).click()
  await maya.getByText('2 votes').waitFor()
  votes.resolve()
  await maya.getByText('View results').click()
  for (const name of ['Kenji Morita', 'Maya Lindqvist']) {
    await maya.getByRole('dialog').getByText(name).waitFor()
  }
  await maya.keyboard.press('Escape')
  await maya.getByText('Where do we meet?').click({delay: 700})
  await maya.getByText('Delete', {exact: true}).click()
  await maya.getByRole('dialog').getByText('Delete', {exact: true}).click()
  for (const page of [maya, kenji]) await page.getByText('This poll was deleted').waitFor()
})

test('the typed message is kept while the user looks for a GIF', async () => {
  const page = await app.openPhone('/directs/sample-direct-member', {signedInAs: member})
  await field(page).fill('Look at this')
  await page.getByLabel('More', {exact: true}).click()
  const gifs = page.getByTestId('ChatFeatures_Giphy')
  // Only offered in builds with an API key.
  if ((await gifs.count()) > 0) {
    await gifs.click()
    await field(page).fill('run')
    await page.getByRole('button', {name: 'GIF'}).first().click()
  }
  await confirmComposition(page)
  assert.equal(await field(page).inputValue(), 'Look at this')
  await page.getByTestId('Chat_SendButton').click()
  await page.getByText('Look at this').waitFor()
  assert.equal(await field(page).inputValue(), '')
})

test('a user registers for an event in its chat and can then write', async () => {
  const page = await app.openPhone('/events/sample-runners/sample-weekly/chat', {
    signedInAs: member,
  })
  await page.getByTestId('Event_RsvpButton').click()
  await page.getByRole('button', {name: 'Continue'}).click()
  await page.getByText("You're registered!").waitFor()
  await page.getByText('Done', {exact: true}).click()
  await field(page).fill('See you there')
})

test('the chat of a deleted personal event shows that it is gone', async () => {
  const page = await app.openPhone('/event/sample-personal/chat', {signedInAs: '+12025550103'})
  await page.getByTestId('Chat_JoinDiscussion').waitFor()
  app.world.database.write({'events/v2/sample-personal': null})
  await page.getByText('Oops, this chat no longer exists!').waitFor()
})
