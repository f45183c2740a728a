import {after, before, test} from 'node:test'
import {openWorld} from './app.ts'

let world: Awaited<ReturnType<typeof openWorld>>
before(async () => {
  world = await openWorld()
})
after(() => world.close())

const leader = '+12025550101'
const member = '+12025550102'

test('a new topic opens, and the others find it among their group’s conversations', async () => {
  const page = await world.openPhone('/topics/sample-runners', {signedInAs: leader})
  await page.getByTestId('add-fab').click()
  await page.getByTestId('Topics_N_meInput').fill('Winter gloves')
  await page.getByTestId('Topics_CreateTopicButton').click()
  await page
    .getByPlaceholder(/message/i)
    .first()
    .waitFor()
  const other = await world.openPhone('/topics/sample-runners', {signedInAs: member})
  await other.getByText('Winter gloves').first().waitFor()
})

test('two people have one chat, however often it is begun', async () => {
  const page = await world.openPhone('/directs', {signedInAs: leader})
  const begin = async () => {
    await page.getByTestId('Directs_New').click()
    await page.getByTestId('NewChat_Search').click()
    await page.keyboard.type('Kenji')
    await page.getByTestId('NewChat_Person-sample-member').click()
    await page.getByTestId('NewChat_Confirm').click()
    await page
      .getByPlaceholder(/message/i)
      .first()
      .waitFor()
    return page.url()
  }
  const first = await begin()
  await page.goto(new URL('/directs', first).href)
  if ((await begin()) !== first) throw new Error('There are two chats')
})
