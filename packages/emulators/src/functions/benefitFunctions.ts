import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {mergeIntoRecord} from '../threeWayMerge.ts'
import {openChat} from '../chat/openChat.ts'
import {removeFromChat} from '../chat/participants.ts'
import {removeConversation} from '../chat/removeConversation.ts'
import {findThread, readMembers} from '../chat/threads.ts'
import {isRecord} from '../checks.ts'
import {
  listAudienceGroups,
  isInAudience,
  listBenefits,
  canEditContent,
  canAddContent,
  benefitOrderPath,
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

/** A benefit's chat is open to the members who can see the benefit. */
const chatAudience = (database: Database, benefit: Benefit) => ({
  communityId: listAudienceGroups(database, benefit)[0] ?? '',
  networkId: benefit.networkId ?? undefined,
})

/** Removes participants who can't see the benefit any more, so that they don't receive new messages. */
function removeFormerReaders(database: Database, benefitId: string) {
  const thread = findThread(database, benefitId)
  if (!thread) return
  for (const userId of Object.keys(readMembers(database, benefitId, thread))) {
    if (!isInAudience(database, thread, userId)) removeFromChat(database, benefitId, thread, userId)
  }
}

const textFields = ['description', 'imageUrl', 'name', 'type', 'url'] as const

/** Reads the fields sent by the app. Omitted ones stay unchanged. */
function readFields(payload: Payload): Benefit {
  const input = isRecord(payload.benefit) ? payload.benefit : {}
  const fields: Benefit = {}
  for (const field of textFields) {
    if (field in input) fields[field] = readText(input, field) || (field === 'url' ? '' : undefined)
  }
  for (const field of ['communityId', 'networkId'] as const) {
    if (field in input) fields[field] = input[field] ? readId(input, field) : null
  }
  if ('discount' in input) {
    const discount = isRecord(input.discount) ? input.discount : {}
    const code = readText(discount, 'code')
    fields.discount = code ? {code, description: readText(discount, 'description')} : null
  }
  if ('roleIds' in input) {
    const ids = Object.keys(isRecord(input.roleIds) ? input.roleIds : {})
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
    throw new FunctionError('invalid-argument', 'An exclusive benefit needs a role')
  }
}

/** No member could use a code that is limited to a deleted role. */
function requireBenefitRoles({world: {database}}: Call, benefit: Benefit, before: Benefit = {}) {
  const existingRoleIds = before.roleIds ?? {}
  const added = Object.keys(benefit.roleIds ?? {}).filter(id => !(id in existingRoleIds))
  const groupIds = listAudienceGroups(database, benefit)
  requireRoles(
    groupIds.flatMap(groupId => readRoles(database, groupId)),
    added,
  )
}

function requireEditor(call: Call, benefit: Benefit, isAllowed = canEditContent) {
  const {userId} = requirePerson(call)
  if (!isAllowed(call.world.database, userId, benefit, 'benefitsWrite')) {
    throw new FunctionError('permission-denied', 'Only for users who can edit benefits')
  }
  return userId
}

function requireBenefit(payload: Payload, call: Call) {
  const benefitId = readId(payload, 'benefitId')
  const benefit = readBenefit(call.world.database, benefitId)
  if (!benefit) throw new FunctionError('not-found', 'There is no such benefit')
  const userId = requireEditor(call, benefit)
  return {benefit, benefitId, userId}
}

function notifyMembers({world}: Call, benefitId: string, benefit: Benefit, senderId: string) {
  if (!world.rateLimiter.consume('groupNews', senderId)) return
  const notifiedIds = new Set<string>()
  for (const groupId of listAudienceGroups(world.database, benefit)) {
    // Notifies members of several groups only once.
    const userIds = listAdmitted(world.database, groupId).filter(userId => !notifiedIds.has(userId))
    for (const userId of userIds) notifiedIds.add(userId)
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
  const userId = requireEditor(call, benefit, canAddContent)
  const {database} = call.world
  validateBenefit(benefit)
  requireBenefitRoles(call, benefit)
  const benefitId = newId()
  const groupIds = listAudienceGroups(database, benefit)
  // New benefits are listed last in each of their groups.
  const last = groupIds.map(id => listBenefits(database, id).at(-1)?.[1].order ?? 0)
  database.write({[`benefits/${benefitId}`]: {...benefit, order: Math.max(...last) + 1}})
  openChat(
    database,
    {
      ...chatAudience(database, benefit),
      chatType: 'chatBenefit',
      imageUrl: benefit.imageUrl ?? undefined,
      name: benefit.name,
    },
    {threadId: benefitId, userIds: [userId]},
  )
  notifyMembers(call, benefitId, benefit, userId)
  return benefitId
}

function updateBenefit(payload: Payload, call: Call) {
  const {benefit, benefitId} = requireBenefit(payload, call)
  // The app's form sends only "exclusive" or no type.
  const current = {...benefit, type: benefit.type === 'exclusive' ? benefit.type : undefined}
  const changed = {...benefit, ...mergeIntoRecord(readFields(payload), call.baseValues, current)}
  const isMoved =
    changed.communityId !== benefit.communityId || changed.networkId !== benefit.networkId
  // Moving a benefit requires the right to add one to the new group or network.
  if (isMoved) requireEditor(call, changed, canAddContent)
  validateBenefit(changed)
  requireBenefitRoles(call, changed, benefit)
  const {database} = call.world
  const {communityId, networkId = null} = chatAudience(database, changed)
  database.write({
    [`benefits/${benefitId}`]: changed,
    [`threads/${benefitId}/communityId`]: communityId,
    [`threads/${benefitId}/imageUrl`]: changed.imageUrl ?? null,
    [`threads/${benefitId}/name`]: changed.name,
    [`threads/${benefitId}/networkId`]: networkId,
  })
  if (isMoved) removeFormerReaders(database, benefitId)
  return null
}

export const benefitCreateTypes = {
  benefit: (payload, call) =>
    createOnceOrAmend(payload, call, {
      amend: (benefitId, {benefit: baseValues}) => {
        const existing = readBenefit(call.world.database, benefitId)
        if (existing) updateBenefit({...payload, benefitId}, {...call, baseValues})
      },
      run: () => createBenefit(payload, call),
    }),
} satisfies Callables

export const benefitUpdateTypes = {benefit: updateBenefit} satisfies Callables

export const benefitRemoveTypes = {
  benefit: (payload, call) => {
    // A repeated call after a lost response.
    if (!readBenefit(call.world.database, readId(payload, 'benefitId'))) return null
    const {benefit, benefitId} = requireBenefit(payload, call)
    const {database} = call.world
    const thread = findThread(database, benefitId)
    const orderPaths = listAudienceGroups(database, benefit).map(groupId =>
      benefitOrderPath(groupId, benefitId),
    )
    database.write(
      Object.fromEntries([`benefits/${benefitId}`, ...orderPaths].map(path => [path, null])),
    )
    if (thread) removeConversation(call.world, {thread, threadId: benefitId})
    return null
  },
} satisfies Callables
