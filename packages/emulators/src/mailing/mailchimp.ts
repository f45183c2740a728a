import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {isRecord} from '../checks.ts'
import type {Changes, Database} from '../database/Database.ts'
import {localTime} from '../events/localTime.ts'
import {FunctionError} from '../FunctionError.ts'
import {
  findGroupsWithChangedLeaders,
  hasStoppedLeading,
  listOtherLeaders,
  notifyLeaders,
} from '../notifications/formerLeaders.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {findEmailForLeaders} from '../records/privateAnswers.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {listMailable} from './mailableMembers.ts'

/**
 * Overrides Mailchimp's API host, "https://{server}.api.mailchimp.com" in production. The default is the
 * local fake.
 */
const configuredHost = process.env.MAILCHIMP_HOST

type Settings = {apiKey?: string; syncedAudience?: {id?: string}}

/** Mailchimp's limit of members per request. */
const maxBatchSize = 500
const maxAudiences = 1000
/** The hour of the nightly transfer, in the group's time zone. */
const transferHour = 3

/**
 * A key ends with the name of its server. Other endings are refused, because the name becomes part of the
 * request's URL.
 */
const serverOf = (apiKey: string) => /^[\w]+-(us\d+)$/.exec(apiKey)?.[1]

async function requestMailchimp(world: World, apiKey: string, path: string, body?: object) {
  const server = serverOf(apiKey)
  if (!server) throw new FunctionError('invalid-argument', 'The Mailchimp API key is invalid')
  const host = configuredHost ?? `${world.storageOrigin}/mailchimp/{server}`
  const response = await fetch(`${host.replace('{server}', server)}/3.0/${path}`, {
    body: body && JSON.stringify(body),
    headers: {Authorization: `Basic ${btoa(`zorvi:${apiKey}`)}`},
    method: body ? 'POST' : 'GET',
  })
  if (!response.ok) {
    throw new FunctionError('failed-precondition', `Mailchimp answered ${response.status}`)
  }
  return (await response.json()) as unknown
}

export const pingMailchimp = (world: World, apiKey: string) =>
  requestMailchimp(world, apiKey, 'ping')

export async function fetchAudiences(world: World, apiKey: string) {
  const answer = await requestMailchimp(
    world,
    apiKey,
    `lists?fields=lists.id,lists.name&count=${maxAudiences}`,
  )
  const lists = isRecord(answer) && Array.isArray(answer.lists) ? answer.lists : []
  return lists.filter(isRecord).map(({id, name}) => ({id: String(id), name: String(name)}))
}

const settingsPath = (groupId: string) => `communityAdmin/${groupId}/mailchimp`
const connectorPath = (groupId: string) => `mailchimpConnectors/${groupId}`

/**
 * Stores which leader added a Mailchimp key, because the account is theirs. Saving the same key again doesn't
 * change that.
 */
export function storeMailchimpConnectors(database: Database, changes: Changes, writerId?: string) {
  const keys = changes.flatMap(([path, apiKey]) => {
    const [area, groupId = '', service, field] = path
    const isKey = area === 'communityAdmin' && service === 'mailchimp' && field === 'apiKey'
    return isKey && apiKey !== database.get(path) ? [[groupId, apiKey] as const] : []
  })
  return Object.fromEntries(
    keys.map(([groupId, apiKey]) => [connectorPath(groupId), (apiKey && writerId) || null]),
  )
}

/**
 * Disconnects the Mailchimp account of a former leader, so that it receives no more addresses. The current
 * leaders are notified.
 */
function disconnectFormerLeader(world: World, groupId: string) {
  const {database} = world
  const connectedById = database.read<string>(connectorPath(groupId))
  if (!connectedById || !hasStoppedLeading(world, groupId, connectedById)) return
  database.write({[connectorPath(groupId)]: null, [settingsPath(groupId)]: null})
  notifyLeaders(world, groupId, {
    body: [
      'Members are no longer added to Mailchimp: whoever had connected it doesn’t lead the group any more. You can connect your own account.',
      'Mailchimpを連携した方がグループの管理者ではなくなったため、メンバーの追加を停止しました。ご自分のアカウントを連携できます。',
    ],
    deepLink: ZorviLinks.GroupAdmin(groupId),
    inboxId: `mailchimp_${groupId}`,
    userIds: listOtherLeaders(database, groupId, connectedById),
  })
}

/** Adds a group's members to its Mailchimp audience. Contacts that already exist there aren't changed. */
export async function transferMembers(world: World, groupId: string) {
  disconnectFormerLeader(world, groupId)
  const settings = world.database.read<Settings>(settingsPath(groupId))
  const {apiKey, syncedAudience} = settings ?? {}
  if (!apiKey || !syncedAudience?.id) return
  const contacts = listMailable(world.database, groupId).flatMap(
    ({firstName, lastName, userId}) => {
      const email = findEmailForLeaders(world, groupId, userId, {isConfirmed: true})
      const fields = {merge_fields: {FNAME: firstName, LNAME: lastName}, status: 'subscribed'}
      return email ? [{email_address: email, ...fields}] : []
    },
  )
  try {
    const path = `lists/${encodeURIComponent(syncedAudience.id)}`
    for (let start = 0; start < contacts.length; start += maxBatchSize) {
      // The account may have been disconnected since the previous batch.
      if (world.database.read(`${settingsPath(groupId)}/apiKey`) !== apiKey) return
      const members = contacts.slice(start, start + maxBatchSize)
      const answer = await requestMailchimp(world, apiKey, path, {members, update_existing: false})
      // Mailchimp responds with success even if it refused some addresses.
      const {error_count: refused = 0, total_created: added = 0} = isRecord(answer) ? answer : {}
      world.print(`Mailchimp, ${groupId}: ${String(added)} added, ${String(refused)} refused`)
    }
  } catch (error) {
    const reason = error instanceof Error ? error.message : 'unknown'
    world.print(`Mailchimp, ${groupId}: the transfer failed: ${reason}`)
  }
}

const scheduleTransfer = (world: World, groupId: string) =>
  world.journal.afterCommit(() => {
    transferMembers(world, groupId).catch(error =>
      console.error('The Mailchimp transfer failed', error),
    )
  })

/**
 * Transfers members as soon as an audience is set, and disconnects accounts of former leaders immediately.
 */
export const onMailchimpSettingsChanged: DatabaseTrigger = (world, paths) => {
  for (const groupId of findGroupsWithChangedLeaders(paths)) disconnectFormerLeader(world, groupId)
  for (const path of paths) {
    const [area, groupId = '', service, field] = path
    const isAudienceSet =
      area === 'communityAdmin' && service === 'mailchimp' && field === 'syncedAudience'
    if (isAudienceSet && world.database.get(path) !== null) scheduleTransfer(world, groupId)
  }
}

/** Transfers each group's members once a night. Safe to run at any interval. */
export function transferDueMembers(world: World, now = Date.now()) {
  const {database} = world
  for (const groupId of Object.keys(database.read<object>('communityAdmin') ?? {})) {
    const localNow = localTime(now, zoneOfGroup(database, groupId))
    const today = localNow.toPlainDate().toString()
    const path = `sentMailingLists/${groupId}`
    if (localNow.hour !== transferHour || database.read(path) === today) continue
    database.write({[path]: today})
    scheduleTransfer(world, groupId)
  }
}
