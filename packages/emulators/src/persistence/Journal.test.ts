import {storeFile} from '../media/storedFiles.ts'
import {runSignIn} from '../signIn/signInServer.ts'
import {openTestWorld} from '../testWorld.ts'
import {NotPersistedError} from './Journal.ts'

const [leader, member] = ['sample-leader', 'sample-member']

const open = () => {
  const opened = openTestWorld()
  const {call, world} = opened
  const message = {content: 'Hello', ownerId: leader}
  const account = world.accounts.get(member)!
  const file = {bucket: 'b', bytes: Buffer.from('1'), contentType: 'image/png', ownerId: member}
  const sample = storeFile(world, {...file, name: 'old'})
  const actions: Record<string, () => unknown> = {
    'an account deletion': () => call(member, 'user-deleteAccount'),
    'a message': () =>
      call(leader, 'threads-sendNewMessage', {
        message,
        messageId: 'm1',
        threadId: 'sample-general',
      }),
    'a new account': () =>
      runSignIn('signInWithCustomToken', {body: {token: '{"uid": "new"}'}, world}),
    'a new file': () => storeFile(world, {...file, name: 'new'}),
    'an e-mail address change': () => world.accounts.update(account, {email: 'other@example.com'}),
    'a replaced file': () => storeFile(world, {...file, name: sample.name}),
    'a reset': () => world.clear(),
  }
  return {...opened, actions}
}

it.each(Object.keys(open().actions))('rolls back %s if storing fails', async name => {
  const {actions, printed, world} = open()
  const snapshot = () => structuredClone([world.database.get([]), [...world.journal.lists]])
  const [account, before] = [world.accounts.get(member), snapshot()]
  const persist = jest.fn(() => {
    throw new NotPersistedError()
  })
  world.journal.persistWith(persist)
  await expect((async () => actions[name]?.())()).rejects.toMatchObject({code: 'unavailable'})
  expect(snapshot()).toEqual(before)
  expect(world.accounts.get(member)).toBe(account)
  expect(printed.filter(line => !line.startsWith('Refused'))).toEqual([])
  expect(persist).toHaveBeenCalledTimes(1)
  // Storing works again.
  world.journal.persistWith(null)
  await actions[name]?.()
  expect(snapshot()).not.toEqual(before)
})
