import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import type {EventRecord} from '../packages/emulators/src/events/eventRecords.ts'
import {drawPng} from '../packages/emulators/src/pictures.ts'
import {openApp, pressNotification, tap} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const member = '+12025550102'
const runners = '/events/sample-runners'
const findEvent = (wanted: string) =>
  Object.values(app.world.database.read<Record<string, EventRecord>>('events/v2') ?? {}).filter(
    ({name}) => name === wanted,
  )

test('an event in another time zone starts at the local time there', async () => {
  const page = await app.openPhone(`${runners}/add`, {
    signedInAs: leader,
    timezoneId: 'America/New_York',
  })
  await page.getByTestId('EditEvent_N_meField').fill('Harbour Picnic')
  await page.getByTestId('EditEvent_StartDate').fill('2027-05-01')
  await page.getByTestId('EditEvent_StartTime').fill('18:00')
  await tap(page.getByTestId('EditEvent_Timezone'))
  await tap(page.getByText('(+09:00) Tokyo'))
  await tap(page.getByTestId('EditEvent_Save'))
  await tap(page.getByTestId('EditEvent_Notify'))
  await page.getByTestId('EventAction_ChatButton').waitFor()
  const [event, ...others] = findEvent('Harbour Picnic')
  assert.equal(others.length, 0)
  assert.equal(event?.timestamp, Date.parse('2027-05-01T18:00+09:00'))
  assert.equal(event?.timestampEnd, Date.parse('2027-05-01T21:00+09:00'))
})

test('a whole date that is typed into the year only changes the year', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  for (const field of ['EditEvent_EndDate', 'EditEvent_StartDate']) {
    const date = page.getByTestId(field)
    // The year is in the middle of the field.
    await date.click()
    await page.keyboard.type('03192027')
    assert.match(await date.inputValue(), /^2027-/)
  }
})

test('a co-host finishes a draft, which keeps its id', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  await page.getByTestId('EditEvent_N_meField').fill('Night Run')
  await tap(page.getByTestId('EditEvent_SaveAsDraft'))
  await page.getByTestId('Event_PublishDraft').waitFor()
  const [draft] = findEvent('Night Run')
  assert.equal(draft?.isDraft, true)
  app.world.database.write({
    [`events/v2/${draft?.eventId}/hostUserIds/sample-member`]: true,
  })
  const other = await app.openPhone(`${runners}/${draft?.eventId}/edit`, {signedInAs: member})
  await other.getByTestId('EditEvent_N_meField').fill('Night Run with Lamps')
  await tap(other.getByTestId('EditEvent_Save'))
  await tap(other.getByTestId('EditEvent_Notify'))
  await other.getByTestId('EventAction_ChatButton').waitFor()
  const [event] = findEvent('Night Run with Lamps')
  assert.deepEqual([event?.eventId, event?.isDraft], [draft?.eventId, undefined])
})

test("an event that is discarded while its cover uploads isn't published later", async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  const upload = Promise.withResolvers<void>()
  await page.route('**/v0/b/**', async route => {
    if (route.request().method() === 'POST') await upload.promise
    await route.continue()
  })
  await page.getByTestId('EditEvent_N_meField').fill('Second Thoughts')
  const dialog = page.waitForEvent('filechooser')
  await tap(page.getByText('Add event cover photo'))
  await tap(page.getByRole('button', {name: 'Upload photo'}))
  const square =
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 1 1"><path d="M0 0h1v1H0Z"/></svg>'
  const {bytes} = await drawPng(square, 800)
  await (await dialog).setFiles({buffer: bytes, mimeType: 'image/png', name: 'cover.png'})
  await tap(page.getByTestId('EditableImage_Crop'))
  // Saving as a draft needs no further confirmation.
  await tap(page.getByTestId('EditEvent_SaveAsDraft'))
  await page.getByText('The cover photo is still uploading.').waitFor()
  await tap(page.getByRole('button', {name: 'back'}).last())
  await tap(page.getByText('Discard', {exact: true}))
  await page.getByTestId('Events_New').waitFor()
  upload.resolve()
  // Enough time for the discarded draft to be saved, which must not happen.
  await page.waitForTimeout(2000)
  assert.deepEqual(findEvent('Second Thoughts'), [])
})

test('an event that was published behind another screen opens on return', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  await page.getByTestId('EditEvent_N_meField').fill('Lantern Walk')
  await tap(page.getByTestId('EditEvent_Save'))
  app.world.faults.set('events-createEvent', {code: '', delay: 2000, times: 1})
  await tap(page.getByTestId('EditEvent_Notify'))
  await pressNotification(page, '/events/sample-runners/sample-weekly')
  await page.waitForURL('**/sample-weekly')
  while (findEvent('Lantern Walk').length === 0) await page.waitForTimeout(100)
  // Enough time for the response to arrive.
  await page.waitForTimeout(1000)
  await page.goBack()
  await page.waitForURL(`**/${findEvent('Lantern Walk')[0]?.eventId}`)
})

test("saving an event keeps a co-host's changes, and a failed save isn't sent later", async () => {
  const page = await app.openPhone(`${runners}/sample-weekly/edit`, {signedInAs: leader})
  const name = page.getByTestId('EditEvent_N_meField')
  await name.fill('Old Pier Run, slowly')
  app.world.database.write({'events/v2/sample-weekly/location': 'New Pier'})
  await page.context().setOffline(true)
  await tap(page.getByTestId('EditEvent_Save'))
  await tap(page.getByTestId('EditEvent_Notify'))
  await page.getByText('Something went wrong').waitFor()
  await tap(page.getByText('OK', {exact: true}))
  await page.context().setOffline(false)
  // Enough time for the failed save to be sent again, which must not happen.
  await page.waitForTimeout(2000)
  assert.equal(findEvent('Old Pier Run').length, 1)
  assert.equal(await name.inputValue(), 'Old Pier Run, slowly')
  await tap(page.getByTestId('EditEvent_Save'))
  await tap(page.getByTestId('EditEvent_Notify'))
  await name.waitFor({state: 'detached'})
  const [event] = findEvent('Old Pier Run, slowly')
  assert.equal(event?.location, 'New Pier')
})

test('a date of a weekly event moves alone, unless the host also moves the following ones', async () => {
  const findWeekly = () => app.world.database.read<EventRecord>('events/v2/sample-weekly')
  // Otherwise, the text only contains details of the picked place.
  app.world.database.write({'events/v2/sample-weekly/locationData': null})
  const {location, timestamp} = findWeekly() ?? {}
  const moveTo = async (time: string, movesFollowingDates: boolean) => {
    const page = await app.openPhone(`${runners}/sample-weekly/edit`, {signedInAs: leader})
    const start = page.getByTestId('EditEvent_StartTime')
    await start.fill(time)
    await page.getByTestId('EditEvent_LocationText').fill(`Pier at ${time}`)
    await tap(page.getByTestId('EditEvent_Save'))
    if (movesFollowingDates) await tap(page.getByTestId('EditEvent_MoveFollowingDates'))
    await tap(page.getByTestId('EditEvent_Notify'))
    await start.waitFor({state: 'detached'})
    const {regularPlace, regularTimes} = findWeekly() ?? {}
    return [regularPlace?.location, regularTimes?.timestamp]
  }
  assert.deepEqual(await moveTo('09:00', false), [location, timestamp])
  assert.deepEqual(await moveTo('10:00', false), [location, timestamp])
  assert.deepEqual(await moveTo('11:00', true), [undefined, undefined])
  const page = await app.openPhone(`${runners}/sample-weekly/edit`, {signedInAs: leader})
  const yesterday = new Date(Date.now() - 24 * 60 * 60 * 1000).toISOString().slice(0, 10)
  await page.getByTestId('EditEvent_StartDate').fill(yesterday)
  await tap(page.getByTestId('EditEvent_Save'))
  await page.getByTestId('EditEvent_Notify').waitFor()
  assert.equal(await page.getByTestId('EditEvent_MoveFollowingDates').count(), 0)
})

test('a cover image is generated from a text, and another group is invited to collaborate', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  await page.getByTestId('EditEvent_N_meField').fill('Garden Run')
  await tap(page.getByTestId('EditEvent_Image'))
  await tap(page.getByText('Generate with Zorvi AI'))
  await page.getByTestId('EditEvent_CoverPrompt').fill('People running past tomatoes')
  await tap(page.getByTestId('EditEvent_CoverPrompt_Generate'))
  await page.getByText('Your event cover photo is complete!').waitFor()
  await tap(page.getByTestId('EditEvent_SearchCollabs'))
  await tap(page.getByTestId('EditEvent_SelectCollab-sample-garden'))
  // The group was invited to a public event, so it has to be invited again.
  await tap(page.getByTestId('EditEvent_Visibility'))
  await tap(page.getByText('Event only published to group.'))
  await page.getByText('The other groups were removed.').waitFor()
  await tap(page.getByTestId('EditEvent_SearchCollabs'))
  await tap(page.getByTestId('EditEvent_SelectCollab-sample-garden'))
  await tap(page.getByTestId('EditEvent_Save'))
  await tap(page.getByTestId('EditEvent_Notify'))
  await page.getByTestId('EventAction_ChatButton').waitFor()
  const [event] = findEvent('Garden Run')
  assert.ok(event?.image)
  const invites = app.world.database.read<object>('communityCollabInvites/sample-garden')
  assert.ok(event?.eventId && event.eventId in (invites ?? {}))
})

test('the form scrolls to a field with an error', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  const name = page.getByTestId('EditEvent_N_meField')
  await name.fill(' ')
  await page.getByTestId('EditEvent_SearchCollabs').scrollIntoViewIfNeeded()
  await tap(page.getByTestId('EditEvent_Save'))
  await tap(page.getByText('OK', {exact: true}))
  // Waits for the end of the scroll animation.
  await page.waitForTimeout(1000)
  const top = (await name.boundingBox())?.y ?? -1
  assert.ok(top > 0 && top < 400, `The name field is at ${top}`)
  assert.equal(await name.inputValue(), '')
})

test('clearing the question for attendees removes it', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  await tap(page.getByTestId('EditEvent_AttendeeQuestions_ToggleOn'))
  const question = page.getByTestId('EditEvent_AttendeeQuestion')
  await question.fill('Any allergies?')
  await question.fill('')
  await page.getByTestId('EditEvent_AttendeeQuestions_ToggleOn').waitFor()
  assert.equal(await question.count(), 0)
})

test('a paid event is saved as one draft until a bank account is linked', async () => {
  const page = await app.openPhone(`${runners}/add`, {signedInAs: leader})
  await page.getByTestId('EditEvent_N_meField').fill('Paid Picnic')
  await tap(page.getByTestId('EditEvent_RegistrationType_EditButton-1'))
  const price = page.getByTestId('EditEvent_RegistrationType_PriceInput')
  await tap(price)
  await tap(page.getByTestId('CurrencySelector_Change'))
  await tap(page.getByTestId('currency-usd'))
  await tap(page.getByTestId('CurrencySelector_Save'))
  await page.getByTestId('CurrencySelector_Save').waitFor({state: 'hidden'})
  await price.fill('12.5')
  await tap(page.getByTestId('EditEvent_RegistrationType_Save'))
  await tap(page.getByTestId('EditEvent_Save'))
  const provider = page.context().waitForEvent('page')
  await tap(page.getByTestId('EditEvent_LinkAccountModalLinkAccountButton'))
  await (await provider).waitForURL(/oauth/)
  // The editor continues with the stored draft.
  await page.getByTestId('EditEvent_DeleteDraft').waitFor()
  await page.getByTestId('EditEvent_N_meField').fill('Paid Picnic by the Pier')
  await tap(page.getByTestId('EditEvent_Save'))
  await tap(page.getByTestId('EditEvent_LinkAccountModalSaveDraftButton'))
  await page.getByTestId('EditEvent_N_meField').waitFor({state: 'detached'})
  assert.equal(findEvent('Paid Picnic').length, 0)
  const [draft, ...others] = findEvent('Paid Picnic by the Pier')
  assert.deepEqual([draft?.isDraft, others.length], [true, 0])
  assert.deepEqual(
    Object.values(draft?.registrationTypes ?? {}).map(({priceInCents}) => priceInCents),
    [1250],
  )
})

test("going back from a new personal event opens the list of the user's events", async () => {
  const page = await app.openPhone('/myEvents/add', {signedInAs: member})
  await page.getByTestId('EditEvent_N_meField').fill('Tea at Mine')
  await tap(page.getByTestId('EditEvent_Save'))
  await page.getByTestId('InviteMenu_ZorviUsers').waitFor()
  await tap(page.getByTestId('Event_Back'))
  await page.waitForURL(/\/myEvents$/)
  await page.getByText('Tea at Mine').first().waitFor()
  assert.equal(findEvent('Tea at Mine').length, 1)
})
