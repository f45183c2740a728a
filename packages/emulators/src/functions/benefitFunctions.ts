import {ZorviLinks} from '../../../components/src/model/navigation/ZorviLinks.ts'
import {openChat} from '../chat/openChat.ts'
import {
  audienceOf,
  listBenefits,
  mayKeep,
  mayPlace,
  placePath,
  readBenefit,
} from '../content/benefits.ts'
import type {Benefit} from '../content/benefits.ts'
import {notifyPeople} from '../records/notifyPeople.ts'
import {newId} from '../signIn/Accounts.ts'
import {isRecord, readId, readText, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {FunctionError} from './FunctionError.ts'
import {once} from './once.ts'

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

function requireSound({name, roleIds, type}: Benefit) {
  if (!name) throw new FunctionError('invalid-argument', 'A benefit needs a name')
  if (type === 'exclusive' && Object.keys(roleIds ?? {}).length === 0) {
    throw new FunctionError('invalid-argument', 'A code for some roles needs one of them')
  }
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
  for (const groupId of audienceOf(world.database, benefit)) {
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
        `${profile?.communityName ?? 'グループ'}の新しい特典`,
      ],
      userIds: Object.keys(world.database.read<object>(`communityActiveMembers/${groupId}`) ?? {}),
    })
  }
}

export const benefitCreateTypes: Callables = {
  benefit: (payload, call) =>
    once(payload, call, () => {
      const benefit = readFields(payload)
      const userId = requireKeeper(call, benefit, mayPlace)
      const {database} = call.world
      requireSound(benefit)
      const benefitId = newId()
      const groupIds = audienceOf(database, benefit)
      const [groupId = ''] = groupIds
      // The last one in each group that has it.
      const last = groupIds.map(id => listBenefits(database, id).at(-1)?.[1].order ?? 0)
      database.write({[`benefits/${benefitId}`]: {...benefit, order: Math.max(...last) + 1}})
      openChat(
        database,
        {
          chatType: 'chatBenefit',
          communityId: groupId,
          imageUrl: benefit.imageUrl ?? undefined,
          name: benefit.name,
          networkId: benefit.networkId ?? undefined,
        },
        {threadId: benefitId, userIds: []},
      )
      announce(call, benefitId, benefit, userId)
      return benefitId
    }),
}

export const benefitUpdateTypes: Callables = {
  benefit: (payload, call) => {
    const {benefit, benefitId} = requireBenefit(payload, call)
    const fields = readFields(payload)
    const changed = {...benefit, ...fields}
    const isMoved =
      changed.communityId !== benefit.communityId || changed.networkId !== benefit.networkId
    // Whoever hands it on must have the right in the new place too.
    if (isMoved) requireKeeper(call, changed, mayPlace)
    requireSound(changed)
    call.world.database.write({
      [`benefits/${benefitId}`]: changed,
      [`threads/${benefitId}/imageUrl`]: changed.imageUrl ?? null,
      [`threads/${benefitId}/name`]: changed.name,
    })
    return null
  },
}

export const benefitRemoveTypes: Callables = {
  benefit: (payload, call) => {
    // The answer to a first try may have been lost.
    if (!readBenefit(call.world.database, readId(payload, 'benefitId'))) return null
    const {benefit, benefitId} = requireBenefit(payload, call)
    const {database} = call.world
    const records = ['benefits', 'chatMembers', 'chatMessages', 'chatUpdates', 'threads']
    const paths = [
      ...records.map(record => `${record}/${benefitId}`),
      ...audienceOf(database, benefit).map(groupId => placePath(groupId, benefitId)),
    ]
    database.write(Object.fromEntries(paths.map(path => [path, null])))
    return null
  },
}
