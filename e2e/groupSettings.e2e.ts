import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {Page} from 'playwright-core'
import {samplePeople} from '../packages/emulators/src/samples/samplePeople.ts'
import {openApp, pressNotification} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const {leader, member} = samplePeople
const group = 'sample-runners'
const read = <Value>(path: string) => app.world.database.read<Value>(path)

const saveButton = (page: Page) => page.getByRole('button', {exact: true, name: 'Save'})

test("an answered icebreaker can't be edited, and deleting it deletes its answers", async () => {
  const editor = `/groupSettings/${group}/profiles`
  const page = await app.openPhone(editor, {signedInAs: leader.phoneNumber})
  await page.getByText('Add another icebreaker').click()
  await page.getByPlaceholder('Add an icebreaker').last().fill('Sun or rain?')
  await page.context().setOffline(true)
  await saveButton(page).click()
  await page.getByText('Something went wrong!').waitFor()
  await page.getByRole('button', {exact: true, name: 'OK'}).click()
  await page.context().setOffline(false)
  // The button ignores a second press within a second.
  await page.waitForTimeout(1500)
  await saveButton(page).click()
  await page.getByText('Answer your icebreakers?').waitFor()
  await page.getByText('Not now').click()

  const profile = `/account/groupSettings/${group}/profile`
  const membersPhone = await app.openPhone(profile, {signedInAs: member.phoneNumber})
  await membersPhone.getByLabel('Sun Or Rain?').fill('Rain, always')
  await membersPhone.getByTestId('MyProfile_Save').click()
  await membersPhone.getByTestId('MyProfile_Save').waitFor({state: 'detached'})

  await page.goto(new URL(editor, page.url()).href)
  const row = page.getByLabel('Sun or rain?', {exact: true})
  await row.waitFor()
  await page.getByText('1 responded; locked').waitFor()
  assert.equal(await row.isEditable(), false)
  await page.getByLabel('Delete Sun or rain?').click()
  await page.getByText('All responses written by your members will be lost.').waitFor()
  await page.getByRole('button', {exact: true, name: 'Delete'}).click()
  await saveButton(page).click()
  await page.getByText('Answer your icebreakers?').waitFor()

  await membersPhone.getByLabel('Sun Or Rain?').waitFor({state: 'detached'})
  assert.equal(JSON.stringify(read('memberFieldResponses')).includes('Rain, always'), false)
  await membersPhone.reload()
  await membersPhone.getByLabel('Your Favourite Route?').waitFor()
  assert.equal(await membersPhone.getByLabel('Sun Or Rain?').count(), 0)
})

test("saving links only changes edited fields, and a failed save isn't sent later", async () => {
  const settingsPath = `communities/${group}/settings`
  const page = await app.openPhone(`/groupSettings/${group}/links`, {
    signedInAs: leader.phoneNumber,
  })
  await page.getByLabel('Group email address').fill('hello@example.com')

  // Opening another group's URL asks first; "Cancel" stays in this group.
  await page.evaluate(() => {
    history.pushState(null, '', '/groupSettings/sample-garden/links')
    dispatchEvent(new PopStateEvent('popstate'))
  })
  await page.getByText('Lose unsaved changes?').waitFor()
  await page.getByRole('button', {exact: true, name: 'Cancel'}).click()
  await page.waitForURL(`**/groupSettings/${group}/links`)

  await page.context().setOffline(true)
  await saveButton(page).click()
  await page.getByText('Something went wrong').waitFor()
  await page.context().setOffline(false)
  // The button ignores a second press within a second.
  await page.waitForTimeout(1500)
  assert.equal(read(`${settingsPath}/linkEmail`), null)

  // Another leader has changed the website in the meantime.
  app.world.database.write({[`${settingsPath}/linkWebsite`]: 'https://runners.example'})
  await saveButton(page).click()
  await page.getByLabel('Group email address').waitFor({state: 'detached'})
  assert.equal(read(`${settingsPath}/linkEmail`), 'hello@example.com')
  assert.equal(read(`${settingsPath}/linkWebsite`), 'https://runners.example')
})

test('the leader answers a new private question first, then the other members are asked', async () => {
  const page = await app.openPhone(`/groupSettings/${group}/privateMemberInfo`, {
    signedInAs: leader.phoneNumber,
  })
  await page.getByTestId('EditPrivateInfo_AddCustomInput').click()
  await page.getByTestId('EditPrivateInfo_CustomInput').fill('Size of your shirt?')
  await page.getByTestId('EditPrivateInfo_Save').click()
  await page.getByText('Private member info is live!').waitFor()
  await page.getByTestId('EditPrivateInfo_CompleteProfile').click()
  await page.getByRole('textbox', {name: 'Size of your shirt?'}).fill('S')
  await saveButton(page).click()
  await page.waitForURL(`**/groupSettings/${group}/privateMemberInfo`)

  // After answering, the member returns to the page they had opened.
  const membersPhone = await app.openPhone(`/members/${group}`, {signedInAs: member.phoneNumber})
  await membersPhone.getByLabel('Size of your shirt?').fill('M')
  await pressNotification(membersPhone, '/directs')
  await membersPhone.getByRole('button', {exact: true, name: 'Stay'}).click()
  await saveButton(membersPhone).click()
  await membersPhone.waitForURL(`**/members/${group}`)
})
