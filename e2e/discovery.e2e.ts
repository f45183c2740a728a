import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {control, openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const withClipboard = {permissions: ['clipboard-read', 'clipboard-write', 'notifications']}
const copied = (page: Page) => page.evaluate(() => navigator.clipboard.readText())

const register = async (page: Page, name: string, phoneNumber: string) => {
  await page.getByLabel('Full Name').fill(name)
  await page.getByTestId('Login_PhoneNumberInput').fill(phoneNumber)
  await page.getByTestId('Login_PhoneNumberContinueButton').click()
  const code = page.getByTestId('Login_PhoneNumberVerificationCodeInput-0')
  await code.waitFor()
  await code.fill(app.world.accounts.texts.at(-1)?.code ?? '')
}

test("a new user finds their friends' group and joins it", async () => {
  const page = await app.openPhone()
  await register(page, 'Ada Byron', '2025550177')
  await control(page, 'Introduction_FindGroup').click()
  await control(page, 'group-card-sample-runners')
    .getByText(/contacts are members/)
    .click()
  await control(page, 'Discovery_JoinNow').click()
  await control(page, 'NewMember_Welcome_Next').waitFor()
})

test('a new group gets a link and opens', async () => {
  const {phoneNumber} = samplePeople.visitor
  const page = await app.openPhone('/newGroup', {...withClipboard, signedInAs: phoneNumber})
  await control(page, 'NewGroup_Education_Submit').click()
  await control(page, 'NewGroup_EmailInput').fill('noor@example.com')
  await control(page, 'NewGroup_ProfileSubmit').click()
  await control(page, 'new-group-name-field').fill('Night Market Cooks')
  await control(page, 'NewGroup_NameSubmit').click()
  await control(page, 'NewGroup_PhotoSubmit').click()
  await control(page, 'NewGroup_ContactsPermissions_Skip').click()
  await page.getByRole('textbox').filter({visible: true}).fill('nightcooks')
  await page.getByRole('button', {exact: true, name: 'Save'}).click()
  await control(page, 'CopyLinkButton').click()
  await control(page, 'new-group-finish-button').click()
  await control(page, 'NewGroup_PaymentSurveySkip').click()
  await control(page, 'NewGroup_ShowGroupScreen').click()
  await control(page, 'GroupSettings_CommunityName').getByText('Night Market Cooks').waitFor()

  assert.match(await copied(page), /\/nightcooks$/)
})

test('a new user accepts an invite, registers and is in the group', async () => {
  const page = await app.openPhone('/members/sample-runners', {
    ...withClipboard,
    signedInAs: samplePeople.leader.phoneNumber,
  })
  // The list ends with another invite button, which moves while members load.
  await control(page, 'add-fab').click()
  await control(page, 'InviteMenu_Copy').click()
  await page.getByText('Invite link copied').waitFor()
  const [inviteId] = Object.keys(app.world.database.read('invites/personal') ?? {})

  const stranger = await app.openPhone(`/invite/${inviteId}`)
  await control(stranger, 'Invite_AcceptInvite').click()
  await register(stranger, 'Tomás Rivera', '2025550178')
  await control(stranger, 'NewMember_Welcome_Next').waitFor()
})
