/** Walks a short road on the scripts that phones get; SCRIPTS names the folder that holds both. */
import assert from 'node:assert/strict'
import {globSync} from 'node:fs'
import {join} from 'node:path'
import {after, before, test} from 'node:test'
import {startOnFreePorts} from '../../packages/emulators/src/startOnFreePorts.ts'
import {startPhone} from './phone.ts'

const scripts = process.env.SCRIPTS ?? ''

/** One screen of each area, and what stands there. */
const screens = {
  'account/payments': 'Payment Method',
  'account/profile/edit': 'First Name',
  'content/sample-runners/album/sample-now': 'All Photos',
  directs: 'Kenji Morita',
  'events/sample-runners/add': 'Event Name',
  'events/sample-runners/sample-weekly': 'Old Pier Run',
  'g/sample-tea': '月見茶会',
  'groupSettings/sample-runners/admin': 'Group appearance',
  'groupSettings/sample-runners/roles': 'Route captains',
  newGroup: 'Getting started',
}

let backEnd: Awaited<ReturnType<typeof startOnFreePorts>>
before(async () => {
  backEnd = await startOnFreePorts()
})
after(() => backEnd.stop())

for (const platform of ['android', 'ios'] as const) {
  test(`${platform}: a leader signs in, writes where a link leads, and finds every area`, async () => {
    const [script = ''] = globSync(`**/${platform}/*.js`, {cwd: scripts})
    const phone = startPhone({platform, ports: backEnd.ports, script: join(scripts, script)})
    await phone.press('Sign In')
    await phone.type('Login_PhoneNumberInput', '2025550101')
    await phone.press('Login_PhoneNumberContinueButton')
    await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
    await phone.see('Members')

    phone.openLink('zorvi://topics/sample-runners/sample-general')
    await phone.type('Chat_MessageInput', `Hello from ${platform}`)
    await phone.press('Send')
    await phone.see(`Hello from ${platform}`)
    phone.moveTo('background')
    phone.moveTo('active')
    await phone.press('back')
    await phone.press('Events')
    await phone.see('Upcoming events')

    for (const [path, text] of Object.entries(screens)) {
      phone.openLink(`zorvi://${path}`)
      await phone.see(text)
    }
    assert.deepEqual(phone.failures, [])
  })
}
