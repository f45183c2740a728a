import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  truncateSync,
  writeFileSync,
} from 'node:fs'
import {tmpdir} from 'node:os'
import {join} from 'node:path'
import {downloadUrl, findFile, storeFile} from '../media/storedFiles.ts'
import {World} from '../World.ts'
import {DataFolderError, openDataFolder} from './openDataFolder.ts'
import {RecordFile} from './RecordFile.ts'

let folder = ''
let close = () => {}
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'data-'))
})
afterEach(() => {
  close()
  close = () => {}
  rmSync(folder, {recursive: true})
})

const printed: string[] = []

/** Restarts with the same folder. */
const start = (port = 1) => {
  close()
  close = () => {}
  const world = new World({print: line => printed.push(line), projectId: 'test'})
  world.storageOrigin = `http://localhost:${port}`
  const opened = openDataFolder(folder, world, ({database}) => database.write({sample: true}))
  close = opened.close
  return world
}

const store = (world: World, name: string) =>
  storeFile(world, {
    bucket: 'b',
    bytes: Buffer.from(name),
    contentType: 'image/png',
    name,
    ownerId: 'u',
  })

/** A deterministic random number generator: returns a number from 0 to `sides` - 1. */
const dice = (seed: number) => (sides: number) => {
  seed = (seed * 48_271) % 2_147_483_647
  return seed % sides
}

// Characters that sort next to the slash, and some with a special meaning. There is no single backslash,
// because after parsing one, Node 24 mixes up other keys with it (nodejs/node#63785).
const keys = ['\ud800', ...'a|b|a-|a0|"|a\\|__proto__|constructor|名|12| '.split('|')]

it('restores the database after random writes', () => {
  const roll = dice(66)
  const randomPath = () => Array.from({length: 1 + roll(4)}, () => keys[roll(keys.length)]!)
  const randomValue = (depth: number): unknown => {
    const kind = roll(depth > 3 ? 4 : 7)
    if (kind === 0) return null
    if (kind === 1) return roll(1000) / 8
    if (kind === 2) return roll(2) === 0
    if (kind === 3) return 'long'.repeat(roll(300))
    const children = Array.from({length: roll(6)}, () => [
      keys[roll(keys.length)],
      randomValue(depth + 1),
    ])
    return Object.fromEntries(children)
  }
  let world = start()
  for (let run = 0; run < 12; run += 1) {
    for (let write = 0; write < 60; write += 1) {
      world.journal.runTransaction(() => {
        for (let part = roll(3); part >= 0; part -= 1) {
          world.database.apply([[randomPath(), randomValue(0)]])
        }
      })
    }
    const tree = world.database.get([])
    world = start()
    expect(world.database.get([])).toEqual(tree)
  }
})

it('preserves accounts, settings, short links and files', () => {
  let world = start()
  const {accounts} = world
  const account = accounts.add({email: 'a@example.com', plainPassword: 'former'})
  const {refreshToken} = accounts.signIn(account, 'password')
  accounts.setPassword(account, 'secret')
  world.shortLinks.set('code', {target: 'http://x/y'})
  const {personKey} = world
  const [old, other] = [store(world, 'a/photo'), store(world, 'other')]
  const photo = store(world, 'a/photo')
  world.files.delete('b/other')
  world.database.write({address: downloadUrl(world, photo), like: 'http://localhost:12/x'})

  world = start(2)
  expect(world.accounts.refresh(refreshToken)?.localId).toBe(account.userId)
  expect(world.accounts.hasPassword(world.accounts.get(account.userId)!, 'secret')).toBe(true)
  expect([world.shortLinks.get('code')?.target, world.personKey]).toEqual(['http://x/y', personKey])
  expect(findFile(world, 'b', 'a/photo')?.bytes.toString()).toBe('a/photo')
  expect(readdirSync(join(folder, 'uploads'))).toEqual([photo.token])
  expect([old.token, other.token]).not.toContain(photo.token)
  // File URLs get the new port. A URL that only starts with the same digits is unchanged.
  expect(world.database.read('address')).toBe(downloadUrl(world, photo))
  expect(world.database.read('like')).toBe('http://localhost:12/x')
})

describe('unreadable data', () => {
  let errors: jest.SpyInstance
  beforeEach(() => {
    errors = jest.spyOn(console, 'error').mockImplementation()
  })
  afterEach(() => errors.mockRestore())

  it('only drops the file whose contents are missing', () => {
    const world = start()
    const {token} = store(world, 'lost')
    store(world, 'there')
    world.database.write({bio: 'Hello'})
    rmSync(join(folder, 'uploads', token))
    const {database, files} = start()
    expect([[...files.keys()], database.read('bio')]).toEqual([['b/there'], 'Hello'])
    expect(String(errors.mock.calls)).toContain('lost')
  })

  const cut = (name: string, size: number) => () => truncateSync(join(folder, name), size)
  it.each([
    ['a truncated file', cut('world.db', 9000)],
    ['an empty file', cut('world.db', 0)],
    ['another file format', () => writeFileSync(join(folder, 'world.db'), 'Hello'.repeat(2000))],
  ])('is moved to a subfolder: %s', (_, damage) => {
    const former = start()
    former.database.write(Object.fromEntries(keys.slice(0, 3).map(key => [key, 'x'.repeat(5000)])))
    const {token} = store(former, 'photo')
    close()
    close = () => {}
    damage()
    expect(start().database.get([])).toEqual({sample: true})
    const aside = readdirSync(folder).find(name => name.startsWith('unreadable')) ?? ''
    expect(readFileSync(join(folder, aside, 'uploads', token), 'utf8')).toBe('photo')
    store(start(), 'next')
    expect(readdirSync(join(folder, aside)).sort()).toEqual(['uploads', 'world.db'])
  })
})

it('imports the JSON file of an earlier version, and doesn’t change it', () => {
  const file = {
    bucket: 'b',
    contentType: 'image/png',
    created: 1,
    extra: {},
    ownerId: 'u',
    updated: 1,
  }
  const text = JSON.stringify({
    accounts: {
      accounts: [{claims: {}, createdAt: 1, identities: [], lastLoginAt: 1, userId: 'u'}],
      mails: [],
      sessions: [['session', {provider: 'phone', signedInAt: 1, userId: 'u'}]],
    },
    files: [{...file, name: 'photo', token: 't'}],
    personKey: 'key',
    shortLinks: [['code', {target: 'http://x/y'}]],
    storageOrigin: 'http://localhost:7',
    tree: {photo: 'http://localhost:7/v0/photo'},
  })
  writeFileSync(join(folder, 'world.json'), text)
  mkdirSync(join(folder, 'uploads'))
  writeFileSync(join(folder, 'uploads', 't'), 'photo')
  for (const port of [1, 2]) {
    const {accounts, database, files, personKey, shortLinks} = start(port)
    expect(database.get([])).toEqual({photo: `http://localhost:${port}/v0/photo`})
    expect([files.get('b/photo')?.bytes.toString(), personKey]).toEqual(['photo', 'key'])
    expect([accounts.refresh('session')?.localId, shortLinks.size]).toEqual(['u', 1])
  }
  expect(readFileSync(join(folder, 'world.json'), 'utf8')).toBe(text)
})

it('can’t be opened by two processes', () => {
  start()
  const other = new World({print: () => {}, projectId: 'test'})
  expect(() => openDataFolder(folder, other, () => {})).toThrow('Another back end')
})

it('explains that the disk is full when stored URLs can’t be updated', () => {
  start()
  const full = Object.assign(new Error('database or disk is full'), {
    errcode: 13,
    code: 'ERR_SQLITE_ERROR',
  })
  const move = jest.spyOn(RecordFile.prototype, 'replaceText').mockImplementation(() => {
    throw full
  })
  expect(() => start(2)).toThrow(DataFolderError)
  move.mockRestore()
  expect(start(2).database.get([])).toEqual({sample: true})
})
