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
    'a deleted account': () => call(member, 'user-deleteAccount'),
    'a message': () =>
      call(leader, 'threads-sendNewMessage', {
        message,
        messageId: 'm1',
        threadId: 'sample-general',
      }),
    'a new person': () =>
      runSignIn('signInWithCustomToken', {body: {token: '{"uid": "new"}'}, world}),
    'a stored file': () => storeFile(world, {...file, name: 'new'}),
    'another address': () => world.accounts.update(account, {email: 'other@example.com'}),
    'fresh samples': () => world.clear(),
    'the place of a file': () => storeFile(world, {...file, name: sample.name}),
  }
  return {...opened, actions}
}

it.each(Object.keys(open().actions))('%s that can’t be kept has never been', async name => {
  const {actions, printed, world} = open()
  const snapshot = () => structuredClone([world.database.get([]), [...world.journal.lists]])
  const [account, before] = [world.accounts.get(member), snapshot()]
  const kept = jest.fn(() => {
    throw new NotPersistedError()
  })
  world.journal.persistWith(kept)
  await expect((async () => actions[name]?.())()).rejects.toMatchObject({code: 'unavailable'})
  expect(snapshot()).toEqual(before)
  expect(world.accounts.get(member)).toBe(account)
  expect(printed.filter(line => !line.startsWith('Refused'))).toEqual([])
  expect(kept).toHaveBeenCalledTimes(1)
  // There is room again.
  world.journal.persistWith(null)
  await actions[name]?.()
  expect(snapshot()).not.toEqual(before)
})
