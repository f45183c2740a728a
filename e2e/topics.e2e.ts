import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {control, openApp, tap} from './app.ts'
import {dispatch} from './store.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const member = '+12025550102'
const runners = '/topics/sample-runners'

const conversation = (page: Page) =>
  page
    .getByPlaceholder(/message/i)
    .first()
    .waitFor()

const startTopic = async (page: Page, name: string) => {
  await tap(page.getByTestId('add-fab'))
  await page.getByTestId('Topics_N_meInput').fill(name)
}

/** The button ignores a second press within a second. */
const pause = (page: Page) => page.waitForTimeout(1100)

test('a new topic opens, and other members see it as new', async () => {
  const page = await app.openPhone(runners, {signedInAs: leader})
  const other = await app.openPhone(runners, {signedInAs: member})
  await other.getByText('Saturday routes').first().waitFor()
  await startTopic(page, 'Winter gloves')
  await tap(page.getByTestId('Topics_CreateTopicButton'))
  await conversation(page)
  await other.getByTestId('topic-new-1').getByText('Winter gloves').waitFor()
  await tap(page.getByTestId('Chat_Back'))
  await page.getByTestId('topic-joined-1').getByText('Winter gloves').waitFor()
})

test('a private topic shows for members of its role, is renamed, left and deleted', async () => {
  const page = await app.openPhone(runners, {signedInAs: leader})
  const captain = await app.openPhone(runners, {signedInAs: member})
  await startTopic(page, 'Pace')
  await tap(page.getByTestId('Topics_PrivateSwitch'))
  await tap(page.getByTestId('Topics_Private'))
  await tap(page.getByTestId('RoleSelector_Open'))
  await tap(page.getByTestId('role-selector-sample-captains'))
  await tap(page.getByTestId('RoleSelector_Save'))
  await tap(page.getByTestId('Topics_CreateTopicButton'))
  await conversation(page)
  await captain.getByText('Pace', {exact: true}).first().waitFor()

  await tap(page.getByTestId('Chat_Header'))
  await tap(page.getByTestId('TopicDetails_Manage'))
  await page.getByTestId('ManageTopic_Name').fill('Pace and plans')
  await tap(page.getByTestId('ManageTopic_Save'))
  const row = captain.getByText('Pace and plans').first()
  await row.click({delay: 900})
  await tap(captain.getByText('Leave quietly'))
  await tap(captain.getByTestId('LeaveChat_Confirm'))
  await row.waitFor({state: 'hidden'})

  await pause(page)
  await tap(page.getByTestId('TopicDetails_Manage'))
  await tap(page.getByTestId('ManageTopic_Delete'))
  await tap(page.getByTestId('DeleteTopic_Confirm'))
  await page.getByTestId('add-fab').waitFor()
  await page.getByText('Pace and plans').first().waitFor({state: 'hidden'})
})

test("a topic's editor opened by a link has the member's name on each delete button", async () => {
  const page = await app.openPhone(`${runners}/sample-captains-table/edit`, {signedInAs: leader})
  await page.getByTestId('ManageTopic_Name').waitFor()
  await page.getByRole('button', {exact: true, name: 'Delete 藤原 健太'}).waitFor()
})

const openGuidedForm = async (page: Page) => {
  await page.getByText('Saturday routes').first().waitFor()
  const payload = {flagName: 'Topics_CreateFlow', value: true}
  await dispatch(page, {payload, type: 'experiments/ExperimentFlagOverridden'})
  await page.goto(new URL(`${runners}/add`, page.url()).href)
}

const goToTitle = async (page: Page, message: string) => {
  await page.getByTestId('CreateTopic_Message').fill(message)
  await tap(page.getByTestId('CreateTopic_Next-message'))
  await tap(page.getByTestId('CreateTopic_Next-settings'))
  await pause(page)
}

test('a topic created from its first message gets a title and a picture', async () => {
  const page = await app.openPhone(runners, {signedInAs: leader})
  await openGuidedForm(page)
  await goToTitle(page, 'Hill run on Friday? I bring tea.')
  await tap(page.getByTestId('Topic_Picture'))
  await tap(page.getByText('Generate with Zorvi AI'))
  await page.getByTestId('Topic_Picture').locator('img').first().waitFor()
  await pause(page)
  await tap(page.getByTestId('CreateTopic_Post'))
  await conversation(page)
  await page.getByTestId('Chat_Header').getByText('Hill run on Friday').waitFor()
  await page.getByText('I bring tea').last().waitFor()
  await page.goBack()
  await page.getByTestId('topic-joined-1').getByText('Hill run on Friday').waitFor()
})

test('closing the guided form while the topic is being posted waits for the topic', async () => {
  const page = await app.openPhone(runners, {signedInAs: leader})
  await openGuidedForm(page)
  await goToTitle(page, 'Quiet Friday?')
  app.world.faults.set('threads-createTopic', {code: '', delay: 1000, times: 1})
  await tap(page.getByTestId('CreateTopic_Post'))
  await tap(page.getByRole('button', {exact: true, name: 'close'}))
  await conversation(page)
  await page.getByTestId('Chat_Header').getByText('Quiet Friday').waitFor()
})

test('editing the message after a lost response updates the existing topic', async () => {
  const page = await app.openPhone(runners, {signedInAs: leader})
  await openGuidedForm(page)
  await goToTitle(page, 'Swim on Friday?')
  const listSwims = () =>
    Object.values(app.world.database.read<Record<string, {name?: string}>>('threads') ?? {})
      .map(({name}) => name)
      .filter(name => name?.startsWith('Swim on'))
  // Two failures, because the app retries once by itself.
  app.world.faults.set('threads-createTopic', {code: 'unavailable', isLate: true, times: 2})
  await tap(page.getByTestId('CreateTopic_Post'))
  await pause(page)
  assert.deepEqual(listSwims(), ['Swim on Friday'])
  await tap(control(page, 'back-button'))
  await pause(page)
  await tap(control(page, 'back-button'))
  await pause(page)
  await goToTitle(page, 'Swim on Sunday?')
  await tap(page.getByTestId('CreateTopic_Post'))
  await conversation(page)
  await page.getByTestId('Chat_Header').getByText('Swim on Sunday').waitFor()
  assert.deepEqual(listSwims(), ['Swim on Sunday'])
})

const choosePerson = async (page: Page, name: string) => {
  await page.getByTestId('NewChat_Search-input').fill(name)
  await tap(page.locator('[data-testid^=NewChat_Person-]').first())
}

const startChat = async (page: Page, names: string[]) => {
  await tap(page.getByTestId('Directs_New'))
  for (const name of names) await choosePerson(page, name)
  await tap(page.getByTestId('NewChat_Confirm'))
  await conversation(page)
  return page.url()
}

test('two users have only one direct chat', async () => {
  const page = await app.openPhone('/directs', {signedInAs: leader})
  const first = await startChat(page, ['Kenji'])
  await page.goto(new URL('/directs', first).href)
  if ((await startChat(page, ['Kenji'])) !== first) throw new Error('There are two chats')
})

test('a group chat is renamed, gets and loses members, and is left; a failed change can be retried', async () => {
  const page = await app.openPhone('/directs', {signedInAs: leader})
  await startChat(page, ['Kenji', 'Ivan'])
  await tap(page.getByTestId('Chat_Header'))
  await page.getByTestId('ChatDetails_Name').fill('The fast ones')
  await tap(page.getByTestId('ChatDetails_AddMembers'))
  await choosePerson(page, 'Priya')
  await page.context().setOffline(true)
  await tap(page.getByTestId('NewChat_Confirm'))
  await page.getByText('Something went wrong').first().waitFor()
  await tap(page.getByText('OK', {exact: true}))
  await page.context().setOffline(false)
  await pause(page)
  await tap(page.getByTestId('NewChat_Confirm'))
  await page.getByText('MEMBERS (4)').waitFor()
  await tap(page.getByLabel('Remove Ivan Petrov'))
  await tap(page.getByTestId('ChatMembers_Remove'))
  await page.getByText('MEMBERS (3)').waitFor()
  // The name typed before is still there.
  await tap(page.getByTestId('ChatDetails_Save'))
  await page.getByTestId('Chat_Header').getByText('The fast ones').waitFor()

  await pause(page)
  await tap(page.getByTestId('Chat_Header'))
  await tap(page.getByTestId('ChatDetails_Leave'))
  await tap(page.getByTestId('LeaveChat_Confirm'))
  await page.getByTestId('Directs_New').waitFor()
  await page.getByText('The fast ones').first().waitFor({state: 'hidden'})
})
