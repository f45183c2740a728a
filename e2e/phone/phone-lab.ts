/**
 * Runs simulated phones that stay open between commands. In the project's root, after `npm run build:phones`:
 *   npx node e2e/phone/phone-lab.ts ios 42001
 *   curl --data-binary @commands.js localhost:42001
 * The commands are JavaScript. `open` and `signIn` return a phone; a phone stored as `state.maya` is
 * available as `maya` in later commands. `shoot` takes a screenshot of phones and returns elements that the
 * user can't reach.
 */
import {globSync} from 'node:fs'
import {createServer} from 'node:http'
import {join} from 'node:path'
import {setTimeout as pause} from 'node:timers/promises'
import {startOnFreePorts} from '../../packages/emulators/src/startOnFreePorts.ts'
import {addSamples} from '../../packages/emulators/src/samples/addSamples.ts'
import {look, savePicture} from './phone-shot.ts'
import {startPhone} from './phone.ts'
const [platform, port] = process.argv.slice(2) as any[]
const backEnd = await startOnFreePorts()
const scripts = join(import.meta.dirname, '../../.cache/phones')
const reset = async () => {
  await addSamples(backEnd.world)
  backEnd.world.database.write({'eSignDocuments/byCommunity/sample-exchange': null})
}
await reset()
const open = (options: any = {}) => {
  const [script = ''] = globSync(`**/${platform}/*.js`, {cwd: scripts})
  const phone: any = startPhone({
    platform,
    ports: {...backEnd.ports},
    script: join(scripts, script),
    ...options,
  })
  phone.steps = async (...steps: string[]) => {
    for (const step of steps) {
      const [kind, rest = ''] = /^(type|see|link|wait):/.test(step)
        ? [step.slice(0, step.indexOf(':')), step.slice(step.indexOf(':') + 1)]
        : ['press', step]
      if (kind === 'press') await phone.press(rest)
      if (kind === 'see') await phone.see(rest)
      if (kind === 'link') {
        phone.openLink(`zorvi://${rest}`)
        await pause(800)
      }
      if (kind === 'wait') await pause(Number(rest))
      if (kind === 'type') {
        const [id, ...text] = rest.split('=')
        await phone.type(id, text.join('='))
      }
    }
    return phone.read()
  }
  return phone
}
const signIn = async (number: string, options?: any) => {
  const phone = open(options)
  await phone.press('Sign In')
  await phone.type('Login_PhoneNumberInput', number)
  await phone.press('Login_PhoneNumberContinueButton')
  await phone.type('Login_PhoneNumberVerificationCodeInput-0', '123456')
  await phone.see('Members')
  return phone
}
const shoot = async (file: string, ...phones: any[]) => {
  const looks = phones.map(phone => look(phone, 0))
  await savePicture(
    file,
    looks.map(({picture}) => picture),
  )
  return looks.flatMap(({faults}) => faults)
}
const state: any = {}
/** Delivers push messages to the phone with their token. */
const pushes: any[] = []
backEnd.world.sendPush = (token: string, push: any) => {
  pushes.push({token, ...push})
  const phone: any = Object.values<any>(state).find(one => one?.token === token && !one.isGone)
  if (!phone) return 'sent'
  phone.notifications.receive({data: Object(push.data)})
  return 'sent'
}
const global = {
  pushes,
  backEnd,
  open,
  pause,
  platform,
  reset,
  shoot,
  signIn,
  state,
  world: backEnd.world,
  Buffer,
}
process.on('unhandledRejection', error =>
  console.log('UNHANDLED', String((error as any)?.stack ?? error).slice(0, 500)),
)
createServer(async (request, response) => {
  let body = ''
  for await (const chunk of request) body += chunk
  const said: string[] = []
  const print = (...things: any[]) =>
    said.push(
      things
        .map(thing => (typeof thing === 'string' ? thing : JSON.stringify(thing, null, 1)))
        .join(' '),
    )
  try {
    const names = Object.keys({...global, print, ...state})
    const run = new (Object.getPrototypeOf(async () => {}).constructor)(...names, body)
    const answer = await run(...Object.values({...global, print, ...state}))
    if (answer !== undefined) print(answer)
  } catch (error: any) {
    said.push(`!! ${error?.stack?.slice(0, 6000)}`)
  }
  for (const [name, phone] of Object.entries<any>(state)) {
    if (phone?.failures?.length)
      said.push(
        `FAILED ${name}: ${phone.failures
          .splice(0)
          .map((text: string) => text.slice(0, 500))
          .join('\n')}`,
      )
  }
  for (const [name, phone] of Object.entries<any>(state)) {
    const faults = phone?.renderer?.windows.faults.splice(0) ?? []
    if (faults.length) said.push(`WINDOWS ${name}: ${faults.join('\n')}`)
  }
  response.end(said.join('\n') + '\n')
}).listen(Number(port), '127.0.0.1', () => console.log('ready'))
