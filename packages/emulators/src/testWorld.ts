import {registerTriggers} from './triggers.ts'
import {runFunction} from './functions/functionsServer.ts'
import {World} from './World.ts'
import {addSamples} from './samples/addSamples.ts'

export const personOf = (userId: string) => ({
  claims: {},
  email: '',
  isAnonymous: false,
  phoneNumber: '',
  userId,
})

const fail = (error: unknown) => {
  throw error
}

/** Copying the sample data is ten times faster than creating it. */
let template: World | undefined

const fillTemplate = () => {
  const world = new World({print: () => undefined, projectId: 'test'})
  world.storageOrigin = 'http://storage'
  registerTriggers(world, fail)
  addSamples(world)
  return world
}

/** Adds the sample data to an empty world. */
export const copySamples = (world: World) => {
  template ??= fillTemplate()
  const {accounts, ...records} = template.snapshot()
  world.restore({...records, accounts: structuredClone(accounts)})
}

/**
 * Opens a world with the sample data, without servers. `call` runs a callable as a given user, or signed out
 * if the id is empty.
 */
export function openTestWorld() {
  const printed: string[] = []
  const world = new World({print: line => printed.push(line), projectId: 'test'})
  world.storageOrigin = 'http://storage'
  world.origin = 'http://functions'
  copySamples(world)
  registerTriggers(world, fail)
  return {
    call: <Answer>(userId: string, name: string, data: object = {}) => {
      const person = userId ? personOf(userId) : null
      return runFunction(name, {data}, {person, world}) as Promise<Answer>
    },
    printed,
    world,
  }
}

/** Opens a test world with a newly created group, which two users have joined by the founder's link. */
export async function openFoundedGroup() {
  const {call, printed, world} = openTestWorld()
  const [leader, member, visitor] = ['sample-leader', 'sample-member', 'sample-visitor'] as const
  const {communityId: group} = await call<{communityId: string}>(
    leader,
    'community-createCommunity',
    {__context: {timezone: 'Asia/Tokyo'}, name: 'Night walkers'},
  )
  const inviteId = 'founders-link'
  world.database.write({
    [`invites/personal/${inviteId}`]: {communityId: group, owner: {userId: leader}, type: 'share'},
  })
  const join = (userId: string) =>
    call(userId, 'members-joinCommunity', {communityId: group, inviteId})
  await join(member)
  await join(visitor)
  return {call, group, join, leader, member, printed, visitor, world}
}
