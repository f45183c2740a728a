import {mkdtempSync, rmSync, statSync} from 'node:fs'
import {tmpdir} from 'node:os'
import path from 'node:path'
import {registerTriggers} from '../packages/emulators/src/triggers.ts'
import {runFunction} from '../packages/emulators/src/functions/functionsServer.ts'
import {openDataFolder} from '../packages/emulators/src/persistence/openDataFolder.ts'
import {copySamples, personOf} from '../packages/emulators/src/testWorld.ts'
import {World} from '../packages/emulators/src/World.ts'
import {compareInTurns, type Ratio} from './ratio.ts'

const ownerId = 'sample-leader'
const threadId = 'sample-general'
const conversation = `messages/sample-runners/${threadId}`
const content = 'See you at the harbour at seven'

/** A back end with `storedCount` messages in one conversation, stored in `folder`. */
const openConversation = (folder: string, storedCount: number) => {
  const open = () => {
    const world = new World({print: () => undefined, projectId: 'bench'})
    world.storageOrigin = 'http://storage'
    return {...openDataFolder(folder, world, copySamples), world}
  }
  const first = open()
  const message = {content, ownerId, timestamp: 1_790_000_000_000}
  const ids = Array.from({length: storedCount}, (_, index) => `${conversation}/stored-${index}`)
  first.world.database.write(Object.fromEntries(ids.map(id => [id, message])))
  first.close()
  // Reopened, so that the write-ahead log only contains what is written from now on.
  const {close, world} = open()
  registerTriggers(world)
  return {
    close,
    countBytes: () => statSync(path.join(folder, 'world.db-wal')).size,
    send: (turn: number) => {
      world.rateLimiter.clear()
      const data = {message: {content, ownerId}, messageId: `new-${turn}`, threadId}
      return runFunction('threads-sendNewMessage', {data}, {person: personOf(ownerId), world})
    },
  }
}

type Conversation = ReturnType<typeof openConversation>

const compare = async (
  work: (many: Conversation, few: Conversation) => Promise<Pick<Ratio, 'detail' | 'ratio'>>,
): Promise<Ratio[]> => {
  const folder = mkdtempSync(path.join(tmpdir(), 'bench-'))
  const many = openConversation(path.join(folder, 'many'), 100_000)
  const few = openConversation(path.join(folder, 'few'), 1000)
  try {
    const label = 'Sending a message in a conversation with 100,000, compared to 1,000'
    return [{...(await work(many, few)), atMost: 1.5, label}]
  } finally {
    many.close()
    few.close()
    rmSync(folder, {recursive: true})
  }
}

export const count = () =>
  compare(async (many, few) => {
    const write = async ({countBytes, send}: Conversation) => {
      const before = countBytes()
      for (let turn = 0; turn < 20; turn += 1) await send(turn)
      return countBytes() - before
    }
    const [bytes, fewBytes] = [await write(many), await write(few)]
    return {detail: `${bytes} bytes compared to ${fewBytes}`, ratio: bytes / fewBytes}
  })

/** A group whose members have each uploaded their contacts. `join` adds another member. */
const openGroup = (memberCount: number) => {
  const groupId = 'sample-runners'
  const world = new World({print: () => undefined, projectId: 'bench'})
  world.storageOrigin = 'http://storage'
  copySamples(world)
  const joinTimestamp = Date.now()
  const member = {fullName: 'Aiko Mori', joinTimestamp, lastActiveTimestamp: joinTimestamp}
  const phoneNumberOf = (index: number) => `+1646${5_000_000 + index}`
  const changes = Array.from({length: memberCount}, (_, index) => {
    const userId = `member-${index}`
    const contacts = Array.from({length: 100}, (__, other) => phoneNumberOf(index + other + 1))
    return {
      [`communityActiveMembers/${groupId}/${userId}`]: member,
      [`communityMembers/${groupId}/${userId}`]: member,
      [`uploadedContacts/${userId}/phone`]: Object.fromEntries(contacts.map(key => [key, 'Aiko'])),
      [`userProfiles/${userId}/groups/${groupId}`]: true,
      [`userSettings/${userId}`]: {
        communities: {[groupId]: true},
        fullName: member.fullName,
        phoneNumber: phoneNumberOf(index),
      },
    }
  })
  world.database.write(Object.assign({}, ...changes))
  registerTriggers(world)
  return {
    join: (turn: number) => {
      const data = {communityId: groupId}
      const person = personOf(`newcomer-${turn}`)
      return runFunction('members-joinCommunity', {data}, {person, world})
    },
  }
}

const measureJoining = async (): Promise<Ratio> => {
  const [large, small] = [openGroup(5000), openGroup(500)]
  return {
    ...(await compareInTurns(large.join, small.join, {turns: 15, warmUp: 3})),
    atMost: 15,
    label: 'Joining a group of 5,000, compared to 500',
  }
}

export const measure = async () => [
  ...(await compare((many, few) => compareInTurns(many.send, few.send, {turns: 200, warmUp: 100}))),
  await measureJoining(),
]
