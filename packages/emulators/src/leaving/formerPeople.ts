import {createHmac} from 'node:crypto'
import {newKey} from '../ids.ts'
import {removeArrivedInviteesOfUser} from '../invites/inviteRecords.ts'
import {readPaymentSettings} from '../payments/paymentRecords.ts'
import {listConfirmedAddresses} from '../signIn/Accounts.ts'
import type {TakenRights} from '../records/membership.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {banMember} from './banMember.ts'

/**
 * Bans, blocks and used trials of people who deleted their account, or removed an email address or phone
 * number from it. They are stored under keyed hashes of confirmed addresses and numbers, and apply again
 * to an account that confirms one of these.
 */
type FormerPerson = {
  /** hashes */
  addresses: Record<string, true>
  /** time of each ban, by group id */
  bans?: Record<string, number>
  /** time of each block, by the id of the user who blocked them */
  blocks?: Record<string, number>
  /** roles and memberships that leaders took from them, by group id */
  taken?: Record<string, TakenRights>
  /** groups whose free trial they have used */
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

/** Also finds records by addresses that the same person had before. */
function findAllFormer(world: World, addresses: readonly string[]) {
  let hashes = hashAll(world, addresses)
  for (;;) {
    const found = findByHashes(world, hashes)
    const all = new Set([...hashes, ...found.flatMap(former => Object.keys(former.addresses))])
    if (all.size === hashes.length) return found
    hashes = [...all]
  }
}

/** The user's entries in the lists below `list`, by list id. */
const collect = <Fact>({database}: World, list: string, userId: string) =>
  Object.fromEntries(
    Object.keys(database.read<object>(list) ?? {}).flatMap(id => {
      const fact = database.read<Fact>(`${list}/${id}/${userId}`)
      return fact === null ? [] : [[id, fact] as const]
    }),
  )

/** Stores the user's bans, blocks, taken rights and used trials under these addresses and phone numbers. */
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
  // Earlier records of the same addresses were applied to the account, and are replaced.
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

/** Applies the records of these addresses and phone numbers to the user's account. */
function applyFormerRecords(world: World, userId: string, addresses: readonly string[]) {
  const {database} = world
  for (const {bans = {}, blocks = {}, taken = {}, trials = {}} of findFormer(world, addresses)) {
    for (const [groupId, since] of Object.entries(bans)) {
      if (!database.read(`communityBans/${groupId}/${userId}`)) {
        banMember(world, groupId, userId, since)
      }
    }
    const used = Object.keys(trials)
      // Voluntary memberships have no trials.
      .filter(groupId => readPaymentSettings(database, groupId).membershipType !== 'supporting')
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

/**
 * Friends find people by their phone number, so a number that was removed from an account is deleted from its
 * settings. It may get a new owner.
 */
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
      // A user may create a second account with an address that belongs to their first one.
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
    // Includes the new addresses, since lifting a ban finds records by these.
    if (lost.length > 0) storeFormerPerson(world, userId, [...lost, ...after])
  }
}

const lists: Readonly<Record<string, string>> = {communityBans: 'bans', userBlocks: 'blocks'}

/** Lifting a ban or a block also removes it from the records of the user's former accounts. */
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
