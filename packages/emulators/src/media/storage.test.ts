import {NotPersistedError} from '../persistence/Journal.ts'
import {banMember} from '../leaving/banMember.ts'
import {createGroup} from '../records/createGroup.ts'
import {joinGroup, leaveGroup} from '../records/groupMembers.ts'
import {startOnFreePorts} from '../startOnFreePorts.ts'
import {downloadUrl, findFile, storeFile} from './storedFiles.ts'

let backEnd: Awaited<ReturnType<typeof startOnFreePorts>>
beforeAll(async () => {
  backEnd = await startOnFreePorts()
})
afterAll(() => backEnd.stop())

const addFile = (bytes: Buffer, contentType: string) => {
  const file = {bucket: 'b', bytes, contentType, name: 'avatars/a', ownerId: 'u1'}
  const {token} = storeFile(backEnd.world, file)
  return `${backEnd.world.storageOrigin}/v0/b/b/o/avatars%2Fa?alt=media&token=${token}`
}

it.each([
  ['bytes=2-3', 206, '23', 'bytes 2-3/10'],
  ['bytes=7-', 206, '789', 'bytes 7-9/10'],
  ['bytes=-2', 206, '89', 'bytes 8-9/10'],
  ['bytes=8-99', 206, '89', 'bytes 8-9/10'],
  ['bytes=10-', 416, '', 'bytes */10'],
  ['', 200, '0123456789', null],
])('returns the requested range "%s"', async (range, status, content, contentRange) => {
  const address = addFile(Buffer.from('0123456789'), 'video/mp4')
  const response = await fetch(address, {headers: range ? {range} : {}})
  expect([response.status, await response.text()]).toEqual([status, content])
  expect(response.headers.get('content-range')).toBe(contentRange)
})

it('returns the finished upload again if the last response was lost', async () => {
  const {accounts, storageOrigin} = backEnd.world
  const {idToken} = accounts.signIn(accounts.add({email: 'a@example.com'}), 'password')
  const headers = {authorization: `Firebase ${idToken}`}
  const send = (address: string, command: string, body: string) =>
    fetch(address, {
      body,
      headers: {...headers, 'x-goog-upload-command': command, 'x-goog-upload-offset': '0'},
      method: 'POST',
    })
  const started = await send(`${storageOrigin}/v0/b/b/o?name=avatars/new`, 'start', '{}')
  const address = started.headers.get('x-goog-upload-url') ?? ''
  await send(address, 'upload, finalize', 'hello')
  for (const command of ['query', 'upload, finalize']) {
    const retried = await send(address, command, 'hello')
    expect(retried.headers.get('x-goog-upload-status')).toBe('final')
    expect(await retried.json()).toMatchObject({name: 'avatars/new', size: '5'})
  }
  expect((await send(`${storageOrigin}/v0/b/b/o?name=elsewhere/new`, 'start', '{}')).status).toBe(
    403,
  )
})

it('deletes an abandoned upload', async () => {
  jest.useFakeTimers({doNotFake: ['nextTick', 'queueMicrotask', 'setImmediate']})
  const {accounts, storageOrigin} = backEnd.world
  const {idToken} = accounts.signIn(accounts.add({email: 'd@example.com'}), 'password')
  const send = (address: string, command: string, offset = 0) =>
    fetch(address, {
      body: '{}',
      headers: {
        authorization: `Firebase ${idToken}`,
        'x-goog-upload-command': command,
        'x-goog-upload-offset': String(offset),
      },
      method: 'POST',
    })
  const started = await send(`${storageOrigin}/v0/b/b/o?name=avatars/paused`, 'start')
  const address = started.headers.get('x-goog-upload-url') ?? ''
  for (const [index, [minutes, status]] of [
    [50, 200],
    [50, 200],
    [70, 404],
  ].entries()) {
    jest.advanceTimersByTime((minutes ?? 0) * 60_000)
    expect((await send(address, 'upload', index * 2)).status).toBe(status)
  }
  jest.useRealTimers()
})

it('rejects files that are too large, or that can’t be stored', async () => {
  const {accounts, journal, storageOrigin} = backEnd.world
  const {idToken} = accounts.signIn(accounts.add({email: 'e@example.com'}), 'password')
  const send = (address: string, headers: Record<string, string>) =>
    fetch(address, {
      body: '{}',
      headers: {authorization: `Firebase ${idToken}`, ...headers},
      method: 'POST',
    })
  const start = (size: number) =>
    send(`${storageOrigin}/v0/b/b/o?name=avatars/large`, {
      'x-goog-upload-command': 'start',
      'x-goog-upload-header-content-length': String(size),
    })
  expect((await start(3 * 1024 ** 3)).status).toBe(413)
  const address = (await start(2)).headers.get('x-goog-upload-url') ?? ''
  journal.persistWith(() => {
    throw new NotPersistedError()
  })
  const finished = await send(address, {'x-goog-upload-command': 'upload, finalize'})
  journal.persistWith(null)
  // Firebase's clients turn this status into "quota-exceeded", and don't retry.
  expect([finished.status, findFile(backEnd.world, 'b', 'avatars/large')]).toEqual([402, undefined])
})

it('serves a file despite invalid header values in its metadata', async () => {
  const {accounts, storageOrigin} = backEnd.world
  const {idToken} = accounts.signIn(accounts.add({email: 'b@example.com'}), 'password')
  const headers = {authorization: `Firebase ${idToken}`}
  const address = `${storageOrigin}/v0/b/b/o/avatars%2Fodd`
  const invalidMetadata = JSON.stringify({
    cacheControl: 'public\r\nSet-Cookie: a=b',
    contentLanguage: '日本語',
  })
  const multipart = `--x\r\n\r\n${invalidMetadata}\r\n--x\r\ncontent-type: image/png\r\n\r\nhello\r\n--x--`
  const stored = await fetch(`${storageOrigin}/v0/b/b/o?name=avatars/odd`, {
    body: multipart,
    headers: {
      ...headers,
      'content-type': 'multipart/related; boundary=x',
      'x-goog-upload-protocol': 'multipart',
    },
    method: 'POST',
  })
  expect(stored.status).toBe(200)
  await fetch(address, {body: invalidMetadata, headers, method: 'PATCH'})
  const response = await fetch(`${address}?alt=media`, {headers})
  expect([response.status, await response.text()]).toEqual([200, 'hello'])
  expect(response.headers.get('set-cookie')).toBeNull()
})

it('rejects an upload or deletion by a user who has lost the right since it started', async () => {
  const {accounts, database, storageOrigin} = backEnd.world
  const {userId} = accounts.add({email: 'c@example.com'})
  const {idToken} = accounts.signIn(accounts.get(userId)!, 'password')
  const headers = {authorization: `Firebase ${idToken}`, 'x-goog-upload-command': 'start'}
  const name = 'uploads/communityPhotos/sample-runners/a'
  const startUpload = async () => {
    const address = `${storageOrigin}/v0/b/b/o?name=${name}`
    const {headers: responseHeaders} = await fetch(address, {body: '{}', headers, method: 'POST'})
    return responseHeaders.get('x-goog-upload-url') ?? ''
  }
  const finish = async (address: string) => {
    const command = {'x-goog-upload-command': 'upload, finalize'}
    return (await fetch(address, {body: 'hello', headers: command, method: 'POST'})).status
  }
  joinGroup(database, 'sample-runners', userId)
  const [first, second] = [await startUpload(), await startUpload()]
  expect(await finish(first)).toBe(200)
  leaveGroup(database, 'sample-runners', userId)
  expect(await finish(second)).toBe(403)
  const remove = async () => {
    const address = `${storageOrigin}/v0/b/b/o/${encodeURIComponent(name)}`
    return (await fetch(address, {headers, method: 'DELETE'})).status
  }
  expect(await remove()).toBe(403)
  joinGroup(database, 'sample-runners', userId)
  expect(await remove()).toBe(204)
})

it('protects pictures of a group from its banned founder, who still leads another group', async () => {
  const {accounts, database, storageOrigin} = backEnd.world
  const {userId} = accounts.add({email: 'f@example.com'})
  const {idToken} = accounts.signIn(accounts.get(userId)!, 'password')
  const [groupWithBan = '', groupStillLed] = ['Lost', 'Kept'].map(name =>
    createGroup(database, {name, ownerId: userId}),
  )
  const send = (method: 'DELETE' | 'POST', name: string) =>
    fetch(
      `${storageOrigin}/v0/b/b/o${method === 'POST' ? '?name=' : '/'}${encodeURIComponent(name)}`,
      {
        body: method === 'POST' ? '{}' : undefined,
        headers: {authorization: `Firebase ${idToken}`, 'x-goog-upload-command': 'start'},
        method,
      },
    ).then(({status}) => status)
  for (const [index, communityId] of [groupWithBan, groupStillLed].entries()) {
    const file = {bucket: 'b', bytes: Buffer.from('x'), contentType: 'image/png', ownerId: userId}
    for (const [folder, list] of [
      ['pages', 'documents'],
      ['benefits', 'benefits'],
    ]) {
      const name = `${folder}/${index}.png`
      const url = downloadUrl(backEnd.world, storeFile(backEnd.world, {...file, name}))
      database.write({[`${list}/p${index}`]: {communityId, heroImageUrl: url}})
    }
  }
  banMember(backEnd.world, groupWithBan, userId)
  for (const folder of ['pages', 'benefits']) {
    expect(await send('DELETE', `${folder}/0.png`)).toBe(403)
    expect(await send('POST', `${folder}/0.png`)).toBe(403)
    expect(await send('DELETE', `${folder}/1.png`)).toBe(204)
    expect(await send('POST', `${folder}/new.png`)).toBe(200)
  }
})

it('rejects a folder with an invalid group id', async () => {
  const {accounts, storageOrigin} = backEnd.world
  const {idToken} = accounts.signIn(accounts.add({}), 'password')
  const address = `${storageOrigin}/v0/b/b/o?name=communities/a.b/events/new`
  const headers = {authorization: `Firebase ${idToken}`}
  expect((await fetch(address, {body: '{}', headers, method: 'POST'})).status).toBe(400)
})
