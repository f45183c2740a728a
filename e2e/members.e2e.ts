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

const {leader, member} = samplePeople

const openEditor = async (page: Page, roleName: string) => {
  await page.getByRole('button', {name: roleName}).first().click()
  await control(page, 'MemberRoles_ManageRole').click()
  await control(page, 'MemberRoles_EditRole').click()
}

test('a new role shows its members and benefits until it is hidden', async () => {
  const path = '/members/sample-runners'
  const leadersPhone = await app.openPhone(path, {signedInAs: leader.phoneNumber})
  await control(leadersPhone, 'MemberRoles_Add').click()
  await leadersPhone.getByPlaceholder('e.g. Event planner').fill('Bakers')
  await control(leadersPhone, 'MemberRoles_EventDiscountOn').click()
  await control(leadersPhone, 'MemberRoles_EventDiscountInput').fill('15')
  await control(leadersPhone, 'MemberPicker_Open').click()
  const search = control(leadersPhone, 'MemberRoles_ManageMembers_SearchInput')
  for (const name of [member.firstName, 'Zoe']) {
    await search.fill(name)
    await control(leadersPhone, 'MemberPicker_AddMember').click()
  }
  await control(leadersPhone, 'MemberRoles_ManageMembers_Save').click()
  await control(leadersPhone, 'MemberRoles_Save').click()

  const membersPhone = await app.openPhone(path, {signedInAs: member.phoneNumber})
  await membersPhone.getByRole('button', {name: 'Bakers'}).first().click()
  await membersPhone.getByText('15% off events').waitFor()
  await membersPhone.getByText('Members · 2').waitFor()

  await openEditor(leadersPhone, 'Bakers')
  await leadersPhone.getByLabel('Visibility').click()
  await control(leadersPhone, 'MemberRoles_Save').click()
  await control(leadersPhone, 'MemberRoles_Save').waitFor({state: 'detached'})
  await membersPhone.reload()
  await membersPhone.getByText('Route captains').first().waitFor()
  await membersPhone.getByText('Bakers').waitFor({state: 'detached'})
})

test('a role shows no member count until it is loaded', async () => {
  await fetch(`http://localhost:${app.ports.functions}/test/fault`, {
    body: JSON.stringify({delay: 3000, name: 'api-fetch:roleAssignments'}),
    method: 'POST',
  })
  const page = await app.openPhone('/groupSettings/sample-runners/roles', {
    signedInAs: leader.phoneNumber,
  })
  const captains = page.getByTestId('role-card-sample-captains')
  await captains.waitFor()
  assert.doesNotMatch(await captains.innerText(), /\d/)
  await captains.getByText('3').waitFor()
})

test('an edit that fails offline is kept and saved once when the device is online again', async () => {
  const page = await app.openPhone('/members/sample-runners/sample-neighbour-05', {
    signedInAs: leader.phoneNumber,
  })
  await control(page, 'UserProfile_Menu').click()
  await control(page, 'UserProfile_Manage').click()
  const title = page.getByPlaceholder('e.g. Treasurer')
  await title.fill('Timekeeper')
  await page.context().setOffline(true)
  await control(page, 'ManageMember_Save').click()
  await page.getByRole('button', {exact: true, name: 'OK'}).click()
  await page.context().setOffline(false)
  // The button ignores a second press within a second.
  await page.waitForTimeout(1000)
  await control(page, 'ManageMember_Save').click()
  await title.waitFor({state: 'detached'})
  await control(page, 'UserProfile_Title').getByText('Timekeeper').waitFor()
})

test('a person invited by e-mail is listed as pending', async () => {
  const page = await app.openPhone('/members/sample-choir', {signedInAs: leader.phoneNumber})
  await page.getByText('All members (').waitFor()
  await control(page, 'add-fab').click()
  await control(page, 'InviteMenu_Email').click()
  await control(page, 'InviteByEmail_Input').fill('ute@example.com')
  await control(page, 'InviteByEmail_InviteButton').click()
  await page.getByText('Pending invites (1)').waitFor({state: 'attached'})
})

test("a removed member can join the group again, and a banned one can't", async () => {
  const [membersPhone, leadersPhone] = await Promise.all([
    app.openPhone('/topics/sample-runners', {signedInAs: member.phoneNumber}),
    app.openPhone(`/members/sample-runners/${member.userId}`, {signedInAs: leader.phoneNumber}),
  ])
  const findMember = () =>
    app.world.database.read(`communityMembers/sample-runners/${member.userId}`)
  const endMembership = async (button: 'Ban' | 'Remove') => {
    await control(leadersPhone, 'UserProfile_Menu').click()
    await control(leadersPhone, 'UserProfile_Manage').click()
    await control(leadersPhone, `ManageMember_${button}`).click()
    await leadersPhone.getByRole('button', {exact: true, name: button}).click()
    await membersPhone.getByText('You are no longer a member of Harbour Morning Runners').waitFor()
    await membersPhone.waitForURL(url => !url.pathname.includes('sample-runners'))
    assert.equal(findMember(), null)
  }
  const pressJoin = async () => {
    await membersPhone.goto(new URL('/g/sample-runners', membersPhone.url()).href)
    await control(membersPhone, 'Discovery_JoinNow').click()
  }

  await membersPhone.getByRole('tab', {name: 'Members'}).waitFor()
  await endMembership('Remove')
  await pressJoin()
  await membersPhone.getByText('Join group').waitFor()
  assert.ok(findMember())

  await leadersPhone.getByRole('button', {name: member.firstName}).first().click()
  await endMembership('Ban')
  await pressJoin()
  await membersPhone.getByText('You can’t join this group.').waitFor()
  assert.equal(findMember(), null)
})

test('a user who goes back while a report is being sent reads that it has failed', async () => {
  app.world.faults.set('trustSafety-reportIssue', {code: 'unavailable', delay: 1000})
  const path = '/members/sample-runners/sample-neighbour-09'
  const page = await app.openPhone(path, {signedInAs: leader.phoneNumber})
  await control(page, 'UserProfile_Menu').click()
  await page.getByRole('button', {name: 'Report'}).click()
  await page.getByRole('dialog').getByRole('button', {name: 'Report'}).click()
  await control(page, 'UserProfile_Back').click()
  await control(page, 'report-result').getByText('Something went wrong').waitFor()
})

test('a profile opens from the roles that may see a private event', async () => {
  const path = '/events/sample-runners/sample-private'
  const page = await app.openPhone(path, {signedInAs: leader.phoneNumber})
  await control(page, 'EventDetails_PrivateEventTag').click()
  await page.getByRole('dialog').getByText('Route captains').click()
  await control(page, 'role-info-member-list-item-sample-neighbour-11').click()
  await control(page, 'UserProfile_Menu').waitFor()
})
