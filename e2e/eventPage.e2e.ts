import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {EventRecord} from '../packages/emulators/src/events/eventRecords.ts'
import {openApp, pressNotification, tap} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const member = '+12025550102'
const read = <T>(path: string) => app.world.database.read<T>(path)
const runners = '/events/sample-runners'

test('publishing a draft with a double click creates one event, whose page opens', async () => {
  const page = await app.openPhone(`${runners}/sample-draft`, {signedInAs: leader})
  await tap(page.getByTestId('Event_PublishDraft'))
  await page.getByTestId('EditEvent_Notify').dblclick()
  await page.getByTestId('EventAction_ChatButton').waitFor()
  const named = Object.values(read<Record<string, EventRecord>>('events/v2') ?? {}).filter(
    ({name}) => name === 'Anniversary Breakfast',
  )
  assert.deepEqual(
    named.map(({isDraft}) => isDraft),
    [undefined],
  )
  assert.equal(read('communityDraftEvents/sample-runners'), null)
})

test('a group that accepts a collaboration, after a refused answer, lists the event', async () => {
  const page = await app.openPhone(`${runners}/sample-collab/collab`, {signedInAs: leader})
  await page.getByText('Register to see all event details').waitFor()
  app.world.faults.set('events-collabDeclineInvite', {code: 'permission-denied', times: 1})
  await tap(page.getByText('Decline', {exact: true}))
  const refusal = page.getByText("You don't have permission to do this.")
  await refusal.waitFor()
  await tap(page.getByText('Accept', {exact: true}))
  // Sooner than the message would disappear by itself.
  await refusal.waitFor({state: 'hidden', timeout: 3000})
  await page.getByTestId('Event_RsvpButton').waitFor()
  assert.ok(read('communityEvents/sample-runners/sample-collab'))
  const other = await app.openPhone(runners, {signedInAs: member})
  await other.getByText('Harbour Clean-up Morning').first().waitFor()
  // The link of the group that invited them opens the event in their own group, also after reloading.
  await other.goto(new URL('/events/sample-garden/sample-collab', other.url()).href)
  await other.getByTestId('Event_RsvpButton').waitFor()
  await other.waitForTimeout(1000)
  assert.equal(new URL(other.url()).pathname, `${runners}/sample-collab`)
  // The other group asks its own new members for an emergency contact.
  await tap(other.getByTestId('Event_RsvpButton'))
  await tap(other.getByTestId('EventRegistration_Registration_Next'))
  await other.getByText("You're registered!").waitFor()
  // They aren't asked either when they change their registration after their group has left the event.
  const collaborators = 'events/v2/sample-collab/collaborators'
  const accepted = read<object>(collaborators)
  app.world.database.write({[collaborators]: null})
  await other.reload()
  await tap(other.getByTestId('Event_RsvpText'))
  await tap(other.getByTestId('EventAction_EditRegistration'))
  await tap(other.getByTestId('EventRegistration_Registration_Next'))
  await other.getByText("You're registered!").waitFor()
  app.world.database.write({[collaborators]: accepted})
})

test('going back from an event page that was opened in its chat returns to the chat', async () => {
  const page = await app.openPhone('/topics/sample-runners', {signedInAs: member})
  await tap(page.getByText('Harbour Clean-up Morning').first())
  await tap(page.getByTestId('Chat_Header'))
  await tap(page.getByTestId('EventAction_ChatButton'))
  await tap(page.getByTestId('Chat_Back'))
  await page.getByRole('heading', {name: 'Topics'}).waitFor()
})

test('a video link that was stored with its passcode opens without it', async () => {
  const video = 'meet.example.com/1 Passcode: 2'
  app.world.database.write({'events/v2/sample-weekly/video': video})
  const page = await app.openPhone(`${runners}/sample-weekly`, {signedInAs: member})
  await page.getByRole('link', {exact: true, name: 'meet.example.com/1'}).waitFor()
})

test('a description with links collapses on a page that the browser has translated', async () => {
  const notes = 'See https://example.com before Friday.\n'.repeat(9)
  app.world.database.write({'events/v2/sample-weekly/notes': notes})
  const page = await app.openPhone(`${runners}/sample-weekly`, {signedInAs: member})
  await page.getByText('Read more').click()
  // Chrome moves each text into a new element.
  await page.getByText('Read less').evaluate(() => {
    const walker = document.createTreeWalker(document.body, NodeFilter.SHOW_TEXT)
    const texts: ChildNode[] = []
    while (walker.nextNode()) texts.push(walker.currentNode as ChildNode)
    for (const text of texts) {
      const translation = document.createElement('font')
      text.replaceWith(translation)
      translation.append(text)
    }
  })
  await page.getByText('Read less').click()
  await page.getByText('Read more').waitFor()
})

test("going back from a host's profile returns to the event", async () => {
  const page = await app.openPhone(`${runners}/sample-weekly`, {signedInAs: member})
  await tap(page.getByTestId('Hosts-1'))
  await tap(page.getByTestId('UserProfile_Back').filter({visible: true}))
  await page.waitForURL(`**${runners}/sample-weekly`)
})

test('a check-in that fails offline shows an error, and later counts on the profile', async () => {
  const page = await app.openPhone(`${runners}/sample-now`, {signedInAs: member})
  const checkIn = page.getByTestId('EventAction_CheckinBanner')
  await checkIn.waitFor()
  await page.context().setOffline(true)
  await tap(checkIn)
  await page
    .getByText(/went wrong/)
    .first()
    .waitFor()
  await page.context().setOffline(false)
  await page.waitForTimeout(1000)
  await tap(checkIn)
  await checkIn.waitFor({state: 'hidden'})
  assert.equal(read('eventAttendance/v2/sample-now/sample-member/checkedIn'), true)
  await tap(page.getByTestId('EventAction_CheckedIn'))
  await page.getByTestId('UserProfile_AttendedCounts').waitFor()
})

test('the host of a personal event invites users of the app', async () => {
  const page = await app.openPhone('/event/sample-personal', {signedInAs: member})
  await tap(page.getByTestId('InviteMenu_ZorviUsers'))
  await page.getByTestId('InviteZorviUsers_SearchInput').fill('aiko')
  await tap(page.getByTestId('InviteZorviUsers_SearchResult-1'))
  // Asks before discarding the selection, also when the notification's group is already the active one.
  for (const link of ['/topics/sample-runners/sample-carpool', '/members/sample-runners']) {
    await pressNotification(page, link)
    await tap(page.getByRole('button', {name: "Don't leave"}))
  }
  await tap(page.getByTestId('InviteZorviUsers_SendInvites'))
  await page.getByText('1 invite sent').waitFor()
  const attendance = read<Record<string, {fullName?: string; going?: string}>>(
    'eventAttendance/v2/sample-personal',
  )
  const asked = Object.values(attendance ?? {}).filter(({going}) => going === 'invited')
  assert.ok(asked.some(({fullName}) => fullName?.startsWith('Aiko')))
})

test('an open event page shows changes by a host, and a message when the event is deleted', async () => {
  const page = await app.openPhone(`${runners}/sample-weekly`, {signedInAs: member})
  await page.getByTestId('Event_RsvpButton').waitFor()
  // The page loads the event again when it opens; the test needs a change after that.
  await page.waitForLoadState('networkidle')
  const meeting = 'https://meet.example/?room=7#join'
  app.world.database.write({
    'events/v2/sample-weekly/location': `Online: ${meeting}`,
    'events/v2/sample-weekly/locationData': null,
  })
  await page.getByRole('link', {name: meeting}).waitFor()
  app.world.database.write({'events/v2/sample-weekly': null})
  await page.getByText('This is no longer there.').waitFor()
})
