import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {mergeIntoRecord} from '../threeWayMerge.ts'
import {openChat} from '../chat/openChat.ts'
import {removeFromChat} from '../chat/participants.ts'
import {removeConversation} from '../chat/removeConversation.ts'
import {findThread, readMembers} from '../chat/threads.ts'
import {isRecord} from '../checks.ts'
import {
  audienceOf,
  isForMember,
  listBenefits,
  mayKeep,
  mayPlace,
  placePath,
  readBenefit,
} from '../content/benefits.ts'
import type {Benefit} from '../content/benefits.ts'
import type {Database} from '../database/Database.ts'
import {FunctionError} from '../FunctionError.ts'
import {newId} from '../ids.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {listAdmitted} from '../records/admission.ts'
import {readRoles} from '../records/membership.ts'
import {readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {requireRoles} from './groups/requireRoles.ts'
import {createOnceOrAmend} from './idempotency.ts'

/** To whom a benefit's chat is open: those who see the benefit. */
const placeOfChat = (database: Database, benefit: Benefit) => ({
  communityId: audienceOf(database, benefit)[0] ?? '',
  networkId: benefit.networkId ?? undefined,
})

/** Whoever no longer sees the benefit would go on getting each message. */
function closeChat(database: Database, benefitId: string) {
  const thread = findThread(database, benefitId)
  if (!thread) return
  for (const userId of Object.keys(readMembers(database, benefitId, thread))) {
    if (!isForMember(database, thread, userId)) removeFromChat(database, benefitId, thread, userId)
  }
}

const textFields = ['description', 'imageUrl', 'name', 'type', 'url'] as const

/** What the app gives of a benefit. Fields that it left out stay as they are. */
function readFields(payload: Payload): Benefit {
  const given = isRecord(payload.benefit) ? payload.benefit : {}
  const fields: Benefit = {}
  for (const field of textFields) {
    if (field in given) fields[field] = readText(given, field) || (field === 'url' ? '' : undefined)
  }
  for (const field of ['communityId', 'networkId'] as const) {
    if (field in given) fields[field] = given[field] ? readId(given, field) : null
  }
  if ('discount' in given) {
    const discount = isRecord(given.discount) ? given.discount : {}
    const code = readText(discount, 'code')
    fields.discount = code ? {code, description: readText(discount, 'description')} : null
  }
  if ('roleIds' in given) {
    const ids = Object.keys(isRecord(given.roleIds) ? given.roleIds : {})
    fields.roleIds = ids.length > 0 ? Object.fromEntries(ids.map(id => [id, true])) : null
  }
  if (fields.url && !/^https?:\/\/\S+$/.test(fields.url)) {
    throw new FunctionError('invalid-argument', 'The link is not a web address')
  }
  return fields
}

function validateBenefit({name, roleIds, type}: Benefit) {
  if (!name) throw new FunctionError('invalid-argument', 'A benefit needs a name')
  if (type === 'exclusive' && Object.keys(roleIds ?? {}).length === 0) {
    throw new FunctionError('invalid-argument', 'A code for some roles needs one of them')
  }
}

/** A code that is kept for a deleted role would be nobody's. */
function requireBenefitRoles({world: {database}}: Call, benefit: Benefit, before: Benefit = {}) {
  const known = before.roleIds ?? {}
  const added = Object.keys(benefit.roleIds ?? {}).filter(id => !(id in known))
  requireRoles(readRoles(database, benefit.communityId ?? ''), added)
}

function requireKeeper(call: Call, benefit: Benefit, isAllowed = mayKeep) {
  const {userId} = requirePerson(call)
  if (!isAllowed(call.world.database, userId, benefit, 'benefitsWrite')) {
    throw new FunctionError('permission-denied', 'Only for those who keep the benefits')
  }
  return userId
}

function requireBenefit(payload: Payload, call: Call) {
  const benefitId = readId(payload, 'benefitId')
  const benefit = readBenefit(call.world.database, benefitId)
  if (!benefit) throw new FunctionError('not-found', 'There is no such benefit')
  const userId = requireKeeper(call, benefit)
  return {benefit, benefitId, userId}
}

function announce({world}: Call, benefitId: string, benefit: Benefit, senderId: string) {
  if (!world.rateLimiter.consume('groupNews', senderId)) return
  const told = new Set<string>()
  for (const groupId of audienceOf(world.database, benefit)) {
    // Whoever is in several of the groups hears of it once.
    const userIds = listAdmitted(world.database, groupId).filter(userId => !told.has(userId))
    for (const userId of userIds) told.add(userId)
    const profile = world.database.read<{communityName?: string}>(`communityProfiles/${groupId}`)
    notifyPeople(world, {
      body: benefit.name ?? '',
      channelId: 'miscellaneousImportant',
      communityId: groupId,
      deepLink: ZorviLinks.Benefits_Details(groupId, benefitId),
      inboxId: `benefit_${benefitId}`,
      inboxPicture: {imageAlt: benefit.name, imageUri: benefit.imageUrl ?? undefined},
      notificationType: 'Benefits_NewBenefit',
      senderId,
      title: [
        `New benefit in ${profile?.communityName ?? 'your group'}`,
        `新しい特典（${profile?.communityName ?? 'グループ'}）`,
      ],
      userIds,
    })
  }
}

function createBenefit(payload: Payload, call: Call) {
  const benefit = readFields(payload)
  const userId = requireKeeper(call, benefit, mayPlace)
  const {database} = call.world
  validateBenefit(benefit)
  requireBenefitRoles(call, benefit)
  const benefitId = newId()
  const groupIds = audienceOf(database, benefit)
  // The last one in each group that has it.
  const last = groupIds.map(id => listBenefits(database, id).at(-1)?.[1].order ?? 0)
  database.write({[`benefits/${benefitId}`]: {...benefit, order: Math.max(...last) + 1}})
  openChat(
    database,
    {
      ...placeOfChat(database, benefit),
      chatType: 'chatBenefit',
      imageUrl: benefit.imageUrl ?? undefined,
      name: benefit.name,
    },
    {threadId: benefitId, userIds: []},
  )
  announce(call, benefitId, benefit, userId)
  return benefitId
}

function updateBenefit(payload: Payload, call: Call) {
  const {benefit, benefitId} = requireBenefit(payload, call)
  // All other types read as none.
  const known = {...benefit, type: benefit.type === 'exclusive' ? benefit.type : undefined}
  const changed = {...benefit, ...mergeIntoRecord(readFields(payload), call.asRead, known)}
  const isMoved =
    changed.communityId !== benefit.communityId || changed.networkId !== benefit.networkId
  // Whoever hands it on must have the right in the new place too.
  if (isMoved) requireKeeper(call, changed, mayPlace)
  validateBenefit(changed)
  requireBenefitRoles(call, changed, benefit)
  const {database} = call.world
  const {communityId, networkId = null} = placeOfChat(database, changed)
  database.write({
    [`benefits/${benefitId}`]: changed,
    [`threads/${benefitId}/communityId`]: communityId,
    [`threads/${benefitId}/imageUrl`]: changed.imageUrl ?? null,
    [`threads/${benefitId}/name`]: changed.name,
    [`threads/${benefitId}/networkId`]: networkId,
  })
  if (isMoved) closeChat(database, benefitId)
  return null
}

export const benefitCreateTypes = {
  benefit: (payload, call) =>
    createOnceOrAmend(payload, call, {
      amend: (benefitId, {benefit: asRead}) => {
        const isThere = readBenefit(call.world.database, benefitId)
        if (isThere) updateBenefit({...payload, benefitId}, {...call, asRead})
      },
      run: () => createBenefit(payload, call),
    }),
} satisfies Callables

export const benefitUpdateTypes = {benefit: updateBenefit} satisfies Callables

export const benefitRemoveTypes = {
  benefit: (payload, call) => {
    // The answer to a first try may have been lost.
    if (!readBenefit(call.world.database, readId(payload, 'benefitId'))) return null
    const {benefit, benefitId} = requireBenefit(payload, call)
    const {database} = call.world
    const thread = findThread(database, benefitId)
    const places = audienceOf(database, benefit).map(groupId => placePath(groupId, benefitId))
    database.write(
      Object.fromEntries([`benefits/${benefitId}`, ...places].map(path => [path, null])),
    )
    if (thread) removeConversation(call.world, {thread, threadId: benefitId})
    return null
  },
} satisfies Callables
