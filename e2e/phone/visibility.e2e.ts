/** Checks that elements aren't hidden behind the system bars or the open keyboard. */
import assert from 'node:assert/strict'
import {after, before, test} from 'node:test'
import {setTimeout as wait} from 'node:timers/promises'
import {startOnFreePorts} from '../../packages/emulators/src/startOnFreePorts.ts'
import {addSamples} from '../../packages/emulators/src/samples/addSamples.ts'
import {openPhone, shortcutBarHeight} from './phone-shot.ts'

let backEnd: Awaited<ReturnType<typeof startOnFreePorts>>
before(async () => {
  backEnd = await startOnFreePorts()
  await addSamples(backEnd.world)
})
after(() => backEnd.stop())

for (const platform of ['android', 'ios'] as const) {
  test(`${platform}: the chat's input field is above the system bar, directly above the open keyboard, and grows with its text`, async () => {
    const phone = await openPhone(backEnd, {platform})
    const {insets, size} = phone.renderer.screen
    const readSpaceBelow = async () => {
      const {height, top} = phone.renderer.boxOf(await phone.see('Chat_MessageInput'))
      return size.height - top - height
    }
    await phone.go(['/topics/sample-runners/sample-general'])
    const closed = await readSpaceBelow()
    assert.ok(
      closed >= insets.bottom,
      `${closed} below the field, including ${insets.bottom} for the system bar`,
    )
    assert.deepEqual(phone.look().faults, [])

    await phone.go(['type:Chat_MessageInput'])
    // The same distance to the keyboard as to the system bar, except for rounding.
    const open = await readSpaceBelow()
    assert.ok(Math.abs(open - phone.keyboardHeight - (closed - insets.bottom)) < 1, `${open}`)
    assert.deepEqual([phone.look().faults, phone.failures], [[], []])

    const readHeight = async () => phone.renderer.boxOf(await phone.see('Chat_MessageInput')).height
    const singleLine = await readHeight()
    await phone.type('Chat_MessageInput', 'Long enough for several lines. '.repeat(5))
    assert.ok((await readHeight()) > 2 * singleLine)
    await phone.close()
  })

  test(`${platform}: a link closes the drawer, which would cover its screen`, async () => {
    const phone = await openPhone(backEnd, {platform})
    await phone.go(['/topics/sample-runners', 'drawer-button'])
    await phone.see('Discover groups')
    await phone.go(['/topics/sample-runners/sample-general'])
    await phone.see('Chat_MessageInput')
    await phone.close()
  })

  test(`${platform}: the largest text leaves room for the buttons of a group's tabs and events`, async () => {
    const phone = await openPhone(backEnd, {fontScale: platform === 'ios' ? 3.1 : 2, platform})
    for (const path of [
      'events/sample-runners',
      'members/sample-runners',
      'events/sample-runners/sample-race',
    ]) {
      await phone.go([`/${path}`])
      assert.deepEqual(phone.look().faults, [], path)
    }
    await phone.close()
  })

  test(`${platform}: in landscape, the focused field is visible above the keyboard`, async () => {
    const phone = await openPhone(backEnd, {
      as: 'nobody',
      bars: {bottom: 0, left: 59, right: 59, top: 28},
      keyboard: 200,
      platform,
      size: {height: 390, width: 844},
    })
    await phone.go(['Sign In', 'type:Login_PhoneNumberInput'])
    const {top} = phone.renderer.boxOf(await phone.see('Login_PhoneNumberInput'))
    assert.ok(top > 28 && top + 24 < 390 - 200, `${top}`)
    await phone.close()
  })
}

test('android: fields show their whole placeholder in Japanese', async () => {
  const phone = await openPhone(backEnd, {language: 'ja'})
  for (const path of [
    'members/sample-runners',
    'events/sample-runners/add',
    'topics/sample-runners/sample-general',
  ]) {
    await phone.go([`/${path}`])
    assert.deepEqual(phone.look().faults, [], path)
  }
  await phone.close()
})

test('on an iPad, a dialog and its content are centred', async () => {
  const size = {height: 1180, width: 820}
  const phone = await openPhone(backEnd, {as: 'member', platform: 'ios', size})
  const {boxOf} = phone.renderer
  await phone.go(['/account/auth', 'Log Out'])
  const spaceBefore = boxOf(await phone.see('Are you sure you would like to log out?')).left
  const {left, width} = boxOf(await phone.see('MyAccount_LogOut_Confirm'))
  assert.equal(size.width - left - width, spaceBefore)
  await phone.close()
})

test('on an iPad, a bar is directly above the keyboard: on a screen, in a sheet and with a hardware keyboard', async () => {
  const size = {height: 1180, width: 820}
  const bars = {bottom: 20, left: 0, right: 0, top: 24}
  const phone = await openPhone(backEnd, {bars, platform: 'ios', size})
  const readBottom = async (name: string) => {
    const {height, top} = phone.renderer.boxOf(await phone.see(name))
    return top + height
  }
  const assertAbove = (bottom: number, keyboardHeight: number) => {
    const space = size.height - keyboardHeight - bottom
    assert.ok(space >= 0 && space < 40, `${space} between the bar and the keyboard`)
  }
  await phone.go(['/topics/sample-runners/sample-general', 'Create poll', 'type:0'])
  assertAbove(await readBottom('Create'), phone.keyboardHeight)
  await phone.hideKeyboard()
  await phone.go(['close'])

  phone.connectKeyboard()
  await phone.go(['type:Chat_MessageInput'])
  assertAbove(await readBottom('Chat_MessageInput'), shortcutBarHeight)
  await phone.close()
})

for (const [device, size] of [
  ['iPhone', {height: 844, width: 390}],
  ['iPad', {height: 1180, width: 820}],
] as const) {
  test(`on an ${device} that is turned and turned back, the chat's input field is directly above the open keyboard`, async () => {
    const phone = await openPhone(backEnd, {platform: 'ios', size})
    const readBottom = async () => {
      const {height, top} = phone.renderer.boxOf(await phone.see('Chat_MessageInput'))
      return top + height
    }
    await phone.go(['/topics/sample-runners/sample-general', 'type:Chat_MessageInput'])
    const bottom = await readBottom()
    for (const screenHeight of [size.width, size.height]) {
      const height = phone.keyboardHeight
      const endCoordinates = {height, screenY: screenHeight - height}
      // The keyboard's new frame may arrive before the window's new height.
      phone.emit('keyboardWillShow', {endCoordinates})
      phone.rotate()
      await wait(500)
    }
    assert.equal(await readBottom(), bottom)
    await phone.close()
  })
}

test('on iPhones, switches are centred in their rows', async () => {
  const phone = await openPhone(backEnd, {as: 'member', platform: 'ios'})
  await phone.go(['/account/notifications'])
  const {y} = phone.renderer.boxOf(await phone.see('New events'))
  assert.ok(y > 0, 'The switch is at the top of its row')
  await phone.close()
})

test("Android's screen reader finds a button within a sentence", async () => {
  const phone = await openPhone(backEnd, {})
  await phone.go(['/events/sample-runners/sample-race/edit'])
  await phone.see('Zorvi Premium')
  assert.deepEqual(phone.look().faults, [])
  await phone.close()
})

test('VoiceOver moves into a sheet that opens, and to the next step of a flow', async () => {
  const phone = await openPhone(backEnd, {as: 'member', platform: 'ios'})
  const read = () => phone.renderer.screenReaderText() ?? ''
  await phone.go(['/topics/sample-runners/sample-general', 'More'])
  assert.match(read(), /Camera/)
  await phone.go(['Close', '/events/sample-runners/sample-race', 'Event_RsvpButton'])
  assert.match(read(), /Half marathon/)
  await phone.go(['Event_Rsvp_GoingByRegistrationType-1', 'EventRegistration_Registration_Next'])
  assert.match(read(), /Total Registered/)
  await phone.close()
})

test('a week of the calendar for the end of a free trial is one row', async () => {
  const phone = await openPhone(backEnd, {platform: 'ios'})
  const {boxOf} = phone.renderer
  await phone.go([
    '/members/sample-choir/sample-neighbour-10?contextCommunityId=sample-choir',
    'Member controls',
    'Manage',
  ])
  const [date = ''] = /\d+\/\d+\/\d{4}/.exec(phone.read()) ?? []
  await phone.go([date])
  const year = Number(date.slice(-4))
  const month = Number(date.split('/')[0])
  // A Sunday and the Saturday after it.
  const sunday = 1 + ((7 - new Date(year, month - 1, 1).getDay()) % 7)
  const topOf = async (day: number) => {
    const text = `${year}-${String(month).padStart(2, '0')}-${String(day).padStart(2, '0')}`
    return boxOf(await phone.see(`calendar-day-${text}`)).top
  }
  assert.equal(await topOf(sunday), await topOf(sunday + 6))
  await phone.close()
})

test('on a small phone, the focused field is visible between the header and the button above the keyboard', async () => {
  const phone = await openPhone(backEnd, {isSmall: true})
  const {boxOf} = phone.renderer
  const forms = [
    [['/events/sample-runners/add'], 'Event Name', 'Publish'],
    [['/groupSettings/sample-choir/membership/new'], 'Plan name', 'Create membership plan'],
    [['/groupSettings/sample-runners/roles', 'Add role'], 'Description', 'Create role'],
  ] as const
  for (const [steps, field, button] of forms) {
    await phone.go([...steps, `type:${field}`])
    const {height, top} = boxOf(await phone.see(field))
    assert.ok(top > 80, `${field} starts at ${top}`)
    const end = boxOf(await phone.see(button)).top
    assert.ok(top + height < end, `${field} ends at ${top + height}, ${button} starts at ${end}`)
    await phone.hideKeyboard()
  }
  await phone.close()
})

test('saving scrolls up to a field with an error', async () => {
  const phone = await openPhone(backEnd, {isSmall: true})
  const readTop = async () => phone.renderer.boxOf(await phone.see('Name')).top
  await phone.go(['/benefits/sample-runners/add', 'Discount', 'scroll:Name'])
  assert.ok((await readTop()) < 0)
  await phone.go(['Publish'])
  const top = await readTop()
  assert.ok(top > 80 && top < 300, `${top}`)
  await phone.close()
})

test('continuing scrolls to a missing field behind the button', async () => {
  const phone = await openPhone(backEnd, {as: 'visitor', isSmall: true})
  await phone.go(['/newGroup', 'Next'])
  const bottomOf = async (name: string) => {
    const {height, top} = phone.renderer.boxOf(await phone.see(name))
    return top + height
  }
  const bar = phone.renderer.boxOf(await phone.see('NewGroup_ProfileSubmit')).top
  assert.ok((await bottomOf('NewGroup_EmailInput')) > bar)
  await phone.go(['NewGroup_ProfileSubmit'])
  assert.ok((await bottomOf('A valid email is required.')) < bar)
  await phone.close()
})

test('with large text on a small phone, the start screen isn’t cut off, and the checkout shows its prices', async () => {
  const large = {fontScale: 3.1, isSmall: true, platform: 'ios'} as const
  const visitor = await openPhone(backEnd, {...large, as: 'visitor'})
  await visitor.see('Build your community')
  assert.deepEqual(visitor.look().faults, [])
  await visitor.close()

  const phone = await openPhone(backEnd, {...large, as: 'member'})
  const {boxOf} = phone.renderer
  await phone.go([
    '/events/sample-runners/sample-race',
    'Event_RsvpButton',
    'Event_Rsvp_GoingByRegistrationType-1',
    'EventRegistration_Registration_Next',
    'Continue',
    'Event_AddCard',
  ])
  const title = boxOf(await phone.see('Checkout'))
  assert.ok(title.top + title.height < boxOf(await phone.see('Event_PriceTotal')).top)
  await phone.close()
})

test('on the smallest phone, long names and high prices fit into their rows', async () => {
  const long = 'Maximiliana Wilhelmina Alexandrina Konstantina'
  const {database} = backEnd.world
  const type = 'events/v2/sample-race/registrationTypes/sample-half'
  database.write({
    'userProfiles/sample-leader/firstName': long,
    'userProfiles/sample-leader/fullName': `${long} Lindqvist`,
    [`${type}/guestSettings`]: {max: 100, priceInCents: 1_234_550},
    [`${type}/name`]: `Half marathon for ${long}`,
  })
  const phone = await openPhone(backEnd, {as: 'member', size: {height: 1200, width: 320}})
  const paths = [
    ['/topics/sample-runners/sample-general'],
    ['/members/sample-runners'],
    ['/events/sample-runners/sample-race', 'Event_RsvpButton'],
  ]
  for (const steps of paths) {
    await phone.go(steps)
    assert.deepEqual(phone.look().faults, [], steps[0])
  }
  await phone.close()
})
