import {createHmac} from 'node:crypto'
import {newKey} from '../ids.ts'
import {removeArrivedInviteesOfUser} from '../invites/inviteRecords.ts'
import {listConfirmedAddresses} from '../signIn/Accounts.ts'
import type {TakenRights} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {banMember} from './banMember.ts'

/**
 * What groups and people hold against somebody stays when the account goes, or a way into it: known by
 * nothing but keyed hashes of confirmed numbers and addresses. Whoever confirms one of them again is
 * the same person.
 */
type FormerPerson = {
  /** hashes */
  addresses: Record<string, true>
  /** groups that banned them, and since when */
  bans?: Record<string, number>
  /** people who blocked them, and since when */
  blocks?: Record<string, number>
  /** what leaders of groups took from them, and when */
  taken?: Record<string, TakenRights>
  /** groups whose free trial they had */
  trials?: Record<string, true>
}

const statuses = 'stripe/subscriptions/membershipStatus'

const hashAll = ({personKey}: World, addresses: readonly string[]) =>
  addresses.map(address =>
    createHmac('sha256', personKey).update(address.toLowerCase()).digest('hex'),
  )

const findByHashes = ({database}: World, hashes: readonly string[]) =>
  Object.entries(database.read<Record<string, FormerPerson>>('formerPeople') ?? {})
    .filter(([, former]) => hashes.some(hash => former.addresses[hash]))
    .map(([id, former]) => ({...former, id}))

const findFormer = (world: World, addresses: readonly string[]) =>
  findByHashes(world, hashAll(world, addresses))

/** Also by the addresses that they had before those. */
function findAllFormer(world: World, addresses: readonly string[]) {
  let known = hashAll(world, addresses)
  for (;;) {
    const found = findByHashes(world, known)
    const all = new Set([...known, ...found.flatMap(former => Object.keys(former.addresses))])
    if (all.size === known.length) return found
    known = [...all]
  }
}

/** What stands of one person in a list of lists. */
const collect = <Fact>({database}: World, list: string, userId: string) =>
  Object.fromEntries(
    Object.keys(database.read<object>(list) ?? {}).flatMap(id => {
      const fact = database.read<Fact>(`${list}/${id}/${userId}`)
      return fact === null ? [] : [[id, fact] as const]
    }),
  )

function storeFormerPerson(world: World, userId: string, addresses: readonly string[]) {
  const trials = Object.entries(collect<{status?: string}>(world, statuses, userId))
    .filter(([, {status = 'none'}]) => status !== 'none')
    .map(([groupId]) => [groupId, true])
  const facts = {
    bans: collect<number>(world, 'communityBans', userId),
    blocks: collect<number>(world, 'userBlocks', userId),
    taken: collect<TakenRights>(world, 'takenRights', userId),
    trials: Object.fromEntries(trials),
  }
  const own = hashAll(world, addresses)
  // What was known of the same addresses had come back to the account, and is told anew.
  const replaced = findFormer(world, addresses).filter(former =>
    Object.keys(former.addresses).every(hash => own.includes(hash)),
  )
  const hasRecords = Object.values(facts).some(list => Object.keys(list).length > 0)
  world.database.write({
    ...Object.fromEntries(replaced.map(({id}) => [`formerPeople/${id}`, null])),
    ...(hasRecords && {
      [`formerPeople/${newKey()}`]: {
        ...facts,
        addresses: Object.fromEntries(own.map(hash => [hash, true])),
      },
    }),
  })
}

function applyFormerRecords(world: World, userId: string, addresses: readonly string[]) {
  const {database} = world
  for (const {bans = {}, blocks = {}, taken = {}, trials = {}} of findFormer(world, addresses)) {
    for (const [groupId, since] of Object.entries(bans)) {
      if (!database.read(`communityBans/${groupId}/${userId}`)) {
        banMember(world, groupId, userId, since)
      }
    }
    const used = Object.keys(trials)
      .map(groupId => `${statuses}/${groupId}/${userId}`)
      .filter(path => database.read(path) === null)
    const takenByPath = Object.entries(taken).flatMap(([groupId, rights]) =>
      Object.entries(rights).map(([right, time]) => {
        const path = `takenRights/${groupId}/${userId}/${right}`
        return [path, Math.max(time, database.read<number>(path) ?? 0)]
      }),
    )
    const now = Date.now()
    const expired = {
      currentPeriodEndTimestamp: now,
      status: 'trial_expired',
      timestampLastUpdate: now,
    }
    database.write({
      ...Object.fromEntries(used.map(path => [path, expired])),
      ...Object.fromEntries(
        Object.entries(blocks).map(([id, since]) => [`userBlocks/${id}/${userId}`, since]),
      ),
      ...Object.fromEntries(takenByPath),
    })
  }
}

/** People are known to their friends by their number: who gives it up is no longer taken for its next owner. */
function removeFormerNumber(
  {accounts, database}: World,
  userId: string,
  former: readonly string[],
) {
  const path = `userSettings/${userId}/phoneNumber`
  if (former.includes(database.read<string>(path) ?? '')) {
    database.write({[path]: accounts.get(userId)?.phoneNumber ?? null})
  }
}

export const registerAddressListener = (world: World) => {
  const {accounts} = world
  accounts.onConfirmedAddressesChanged = ({after, before, userId}) => {
    const gained = after.filter(address => !before.includes(address))
    if (gained.length > 0) {
      // Somebody may begin anew with an address that their other account had, and still knows.
      for (const other of accounts.all()) {
        const confirmed = other.userId === userId ? [] : listConfirmedAddresses(other)
        if (confirmed.some(address => gained.includes(address))) {
          storeFormerPerson(world, other.userId, confirmed)
        }
      }
      applyFormerRecords(world, userId, gained)
      removeArrivedInviteesOfUser(world, userId)
    }
    const lost = before.filter(address => !after.includes(address))
    removeFormerNumber(world, userId, lost)
    // With the new ones: whoever forgives them knows these alone.
    if (lost.length > 0) storeFormerPerson(world, userId, [...lost, ...after])
  }
}

const lists: Readonly<Record<string, string>> = {communityBans: 'bans', userBlocks: 'blocks'}

/** Whoever forgives somebody forgives who they were before, too. */
export const onBansLifted: DatabaseTrigger = (world, paths) => {
  for (const [area = '', ownerId, userId = ''] of paths) {
    const list = lists[area]
    const account = list ? world.accounts.get(userId) : undefined
    if (!list || !account || world.database.read(`${area}/${ownerId}/${userId}`)) continue
    const unbannedPeople = findAllFormer(world, listConfirmedAddresses(account))
    world.database.write(
      Object.fromEntries(
        unbannedPeople.map(({id}) => [`formerPeople/${id}/${list}/${ownerId}`, null]),
      ),
    )
  }
}
