import {isNameTooShort} from '../../../../components/src/model/groups/nameRules.ts'
import {greetsNewMembers} from '../../../../components/src/model/groups/welcome/welcomeMessage.ts'
import {ZorviRoutes} from '../../../../components/src/model/navigation/links/ZorviRoutes.ts'
import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import {mergeIntoRecord} from '../../threeWayMerge.ts'
import {isRecord} from '../../checks.ts'
import {escapeFormattedMarkdown} from '../../content/escapeText.ts'
import {describeBenefits} from '../../content/benefits.ts'
import {isZone, localTime} from '../../events/localTime.ts'
import {readAllEvents} from '../../events/eventRecords.ts'
import {FunctionError} from '../../FunctionError.ts'
import {isRoleOffered} from '../../invites/inviteRecords.ts'
import {hasPayoutAccount} from '../../payments/payoutAccounts.ts'
import {isChargeable, readPlatformFee} from '../../payments/platformFee.ts'
import {isAdmitted, isUnpaid} from '../../records/admission.ts'
import {createGroup} from '../../records/createGroup.ts'
import {isValidProfileChange, readGroup, zoneOfGroup} from '../../records/groups.ts'
import {
  findMember,
  hasRole,
  isBanned,
  isLeader,
  readPermissions,
  readRoleMemberIds,
  readRoles,
  readShownRoles,
} from '../../records/membership.ts'
import type {MemberRecord} from '../../records/membership.ts'
import {canReactivateGroup} from '../../records/inactiveGroups.ts'
import {enforceLimit, readId, readText, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {createOnce} from '../idempotency.ts'
import {requireGroup, requireLeader, requireMember} from './requireGroup.ts'
import {describeRoleAccess} from './roleAccess.ts'

const feedPageSize = 20

/** Requires a supported currency. A group can't change its currency, because its plans have prices in it. */
function requireAllowedCurrency({world: {database}}: Call, groupId: string, currency: unknown) {
  const currentCurrency = readGroup(database, groupId)?.presentmentCurrency
  if (currentCurrency ? currency !== currentCurrency : !isChargeable(currency)) {
    throw new FunctionError('failed-precondition', 'The group can’t use this currency')
  }
}

/** Names of the app's own pages, and ones that would make a group look official. */
const reservedLinks = new Set([
  ...Object.values(ZorviRoutes).map(pattern => pattern.split('/')[1]?.toLowerCase()),
  ...'about admin api app billing blog contact download help legal official pay payments'.split(
    ' ',
  ),
  ...'press privacy register security settings signin signout signup stripe'.split(' '),
  ...'support team terms test verify www zorvi'.split(' '),
])

/** Reserves a short link for a group. Links are never released, because they may be printed on posters. */
function reserveLink(call: Call, groupId: string, link: string) {
  const {database} = call.world
  if (!/^[a-z0-9-]{1,50}$/.test(link)) {
    throw new FunctionError(
      'invalid-argument',
      'A link can only contain lowercase letters, digits and hyphens',
    )
  }
  const owner = database.read<string>(`vanityUrls/${link}`)
  if (owner === null ? reservedLinks.has(link) : owner !== groupId) return false
  if (owner === null) enforceLimit(call, 'newGroupLinks')
  database.write({
    [`communityProfiles/${groupId}/vanityUrl`]: link,
    [`vanityUrls/${link}`]: groupId,
  })
  return true
}

export const groupFunctions = {
  'community-createCommunity': (payload, call) => {
    const {userId} = requirePerson(call)
    const name = readText(payload, 'name').trim()
    if (isNameTooShort(name)) {
      throw new FunctionError('invalid-argument', 'The name is too short')
    }
    const settings = {isPrivate: true}
    // Uses the founder's time zone until a leader changes it.
    const zone = readText(call.app, 'timezone')
    const profile = {timezone: isZone(zone) ? zone : undefined}
    return createOnce(payload, call, () => ({
      communityId: createGroup(call.world.database, {name, ownerId: userId, profile, settings}),
    }))
  },

  'community-updateCommunityProfile': (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    const profile = readGroup(call.world.database, groupId) ?? {}
    const {vanityUrl, ...fields}: Payload = mergeIntoRecord(
      isRecord(payload.communityProfile) ? payload.communityProfile : {},
      call.baseValues,
      profile,
    )
    const invalidField = Object.keys(fields).find(
      field => field !== 'presentmentCurrency' && !isValidProfileChange(field, fields[field]),
    )
    if (invalidField)
      throw new FunctionError('invalid-argument', `"${invalidField}" can't be changed`)
    if ('presentmentCurrency' in fields)
      requireAllowedCurrency(call, groupId, fields.presentmentCurrency)
    if (typeof vanityUrl === 'string' && vanityUrl !== '') {
      if (!reserveLink(call, groupId, vanityUrl)) return {statusCode: 'vanity-url-already-exists'}
    }
    const changes = Object.entries(fields).map(([field, value]) => [
      `communityProfiles/${groupId}/${field}`,
      value,
    ])
    // The name is stored twice. Each change of `communities` copies it to the profile again.
    if (fields.communityName) changes.push([`communities/${groupId}/name`, fields.communityName])
    call.world.database.write(Object.fromEntries(changes))
    return {statusCode: 'ok'}
  },
} satisfies Callables

type FeedItem = {id: string; updatedAt: number} & Record<string, unknown>

type Question = {deleted?: boolean; prompt?: string; timestampCreation?: number}

/**
 * Lists the group's news: one item for all members who joined on the same day, new roles and questions,
 * and the group's creation.
 */
function composeFeed(payload: Payload, call: Call): FeedItem[] {
  const {groupId} = requireMember(payload, call)
  const {database} = call.world
  const isJapanese = readText(call.app, 'locale').startsWith('ja')
  const translate = (english: string, japanese: string) => (isJapanese ? japanese : english)

  const members = Object.entries(
    database.read<Record<string, MemberRecord>>(`communityActiveMembers/${groupId}`) ?? {},
  ).map(([userId, member]) => ({
    joinTimestamp: member.joinTimestamp ?? 0,
    name: `**${escapeFormattedMarkdown(member.fullName)}**`,
    photoUrl: member.profilePhotoUrl,
    userId,
  }))
  const zone = zoneOfGroup(database, groupId)
  const days = Map.groupBy(members, ({joinTimestamp}) =>
    localTime(joinTimestamp, zone).toPlainDate().toString(),
  )
  const joined = [...days].flatMap(([day, people]) => {
    const newestFirst = people.toSorted((left, right) => right.joinTimestamp - left.joinTimestamp)
    const [newest] = newestFirst
    if (!newest) return []
    const {joinTimestamp, name, photoUrl} = newest
    const others = people.length - 1
    const english = others === 0 ? name : `${name} and ${others} other${others > 1 ? 's' : ''}`
    const japanese = others === 0 ? `${name}さん` : `${name}さん、ほか${others}人`
    return {
      action: {
        profileViewer: {
          label: translate('New members', '新しいメンバー'),
          userIds: newestFirst.map(({userId}) => userId),
        },
      },
      id: `joined-${day}`,
      markdown: translate(`${english} joined the group`, `${japanese}がグループに参加しました`),
      smallVisual: photoUrl
        ? {media: {url: photoUrl}, style: {borderRadius: 24, height: 48, width: 48}}
        : {iconName: 'UserPlus'},
      type: 'newMembers',
      updatedAt: joinTimestamp,
    }
  })

  const activeQuestions = Object.entries(
    database.read<Record<string, Question>>(`memberFieldSpecs/${groupId}`) ?? {},
  ).filter(([, {deleted}]) => !deleted)
  const questions = activeQuestions.map(([id, {prompt = '', timestampCreation = 0}]) => ({
    action: {link: ZorviLinks.MyAccount_GroupSettings_Profile(groupId)},
    id: `question-${id}`,
    markdown: translate(
      `New on our profiles: *${escapeFormattedMarkdown(prompt)}* [Add your answer](/account)`,
      `プロフィールに新しい質問：「${escapeFormattedMarkdown(prompt)}」 [答える](/account)`,
    ),
    smallVisual: {iconName: 'MessageCircleQuestionMark'},
    type: 'newQuestion',
    updatedAt: timestampCreation,
  }))

  const roles = readRoles(database, groupId)
    .filter(({roleType, secret}) => roleType !== 'admin' && !secret)
    .map(({createdAt, description = '', id, name}) => ({
      action: {
        profileViewer: {label: name, userIds: readRoleMemberIds(database, groupId, id)},
      },
      id: `role-${id}`,
      markdown: translate(
        `Meet our **${escapeFormattedMarkdown(name)}**\n${escapeFormattedMarkdown(description)}`,
        `**${escapeFormattedMarkdown(name)}**の紹介\n${escapeFormattedMarkdown(description)}`,
      ).trim(),
      smallVisual: {iconName: 'Flag'},
      type: 'newRole',
      updatedAt: createdAt,
    }))

  const createdAt = database.read<number>(`communities/${groupId}/creationTimestamp`) ?? 0
  const name = `**${escapeFormattedMarkdown(readGroup(database, groupId)?.communityName)}**`
  const created = {
    id: 'created',
    markdown: translate(`${name} was created`, `${name}ができました`),
    smallVisual: {iconName: 'PartyPopper'},
    type: 'groupCreated',
    // Below the founder, who joined at the same time.
    updatedAt: createdAt - 1,
  }
  return [...joined, ...questions, ...roles, created].toSorted(
    (left, right) => right.updatedAt - left.updatedAt,
  )
}

export const groupFetchTypes = {
  communityChecklist: (payload, call) => {
    const {groupId} = requireLeader(payload, call)
    const {database} = call.world
    const profile = readGroup(database, groupId)
    const isJapanese = readText(call.app, 'locale').startsWith('ja')
    const item = (
      id: string,
      completed: unknown,
      [english, japanese]: [string, string],
      deepLink: string,
    ) => ({completed: Boolean(completed), deepLink, id, title: isJapanese ? japanese : english})
    const appearance = ZorviLinks.GroupAdmin_Appearance(groupId)
    const countMembers = profile?.metrics?.countActiveMembers ?? 0
    const hasEvent = readAllEvents(database).some(
      ({event}) => event.communityId === groupId && !event.isDraft,
    )
    const steps = [
      item(
        'photo',
        profile?.heroImageUrl,
        ['Add a group photo', 'グループの写真を追加'],
        appearance,
      ),
      item(
        'description',
        profile?.description,
        ['Describe your group', 'グループの説明を書く'],
        appearance,
      ),
      item(
        'welcome',
        greetsNewMembers(database.read(`welcomeMessages/${groupId}`)),
        ['Greet your new members', '新メンバーにあいさつ'],
        ZorviLinks.GroupAdmin_WelcomeMessage(groupId),
      ),
      item(
        'members',
        countMembers > 1,
        ['Invite your first members', '最初のメンバーを招待'],
        ZorviLinks.Members(groupId),
      ),
      item(
        'event',
        hasEvent,
        ['Plan your first event', '最初のイベントを企画'],
        ZorviLinks.Events_Add(groupId),
      ),
      item(
        'payments',
        hasPayoutAccount(database, groupId),
        ['Link a bank account', '銀行口座を登録'],
        ZorviLinks.GroupAdmin_BankAccountSettings(groupId),
      ),
    ]
    // Hides the checklist once all steps are complete.
    return {checklist: steps.every(({completed}) => completed) ? [] : steps}
  },

  communityState: (payload, call) => {
    const person = requirePerson(call)
    const {userId} = person
    const groupId = readId(payload, 'communityId')
    const {database} = call.world
    if (!findMember(database, groupId, userId)) {
      if (isBanned(database, groupId, userId)) return {isBanned: true}
      if (!canReactivateGroup(database, groupId, userId)) return null
      // Reactivating the group grants the admin role, which may include free membership.
      const adminRole = readRoles(database, groupId).find(({roleType}) => roleType === 'admin')
      return {mayLeadAgain: true, roleBenefits: adminRole?.benefits}
    }
    const roles = readRoles(database, groupId)
    const ownRoles = roles.filter(({id}) => hasRole(database, groupId, id, userId))
    const discounts = ownRoles.map(({benefits}) => benefits?.eventDiscountPercent ?? 0)
    return {
      // Benefits contain discount codes, so they need full access to the group.
      benefits:
        isAdmitted(database, groupId, userId) || isLeader(database, groupId, person)
          ? describeBenefits(database, groupId, userId)
          : [],
      communityRoles: readShownRoles(database, groupId, person),
      isUnpaid: isUnpaid(database, groupId, userId),
      minCodeVersions: {},
      payments: readPlatformFee(database, groupId),
      roleBenefits: {
        eventDiscountPercent: Math.max(0, ...discounts),
        eventPriorityAccess: ownRoles.some(({benefits}) => benefits?.eventPriorityAccess),
        paidMembershipExempt: ownRoles.some(({benefits}) => benefits?.paidMembershipExempt),
      },
      rolePermissions: readPermissions(database, groupId, userId),
      userRoleIds: ownRoles.map(({id}) => id),
    }
  },

  /** Pages are split by time, so that new items don't shift the next page. */
  groupFeed: (payload, call) => {
    const {pageParam} = payload
    const items = composeFeed(payload, call).filter(
      ({updatedAt}) => typeof pageParam !== 'number' || updatedAt < pageParam,
    )
    const last = items[feedPageSize - 1]
    if (!last) return {items}
    const isOnPage = ({updatedAt}: FeedItem) => updatedAt >= last.updatedAt
    return {
      items: items.filter(isOnPage),
      ...(!items.every(isOnPage) && {nextPageParam: last.updatedAt}),
    }
  },

  roleAssignments: (payload, call) => {
    const {groupId, person} = requireMember(payload, call)
    const {database} = call.world
    return Object.fromEntries(
      readShownRoles(database, groupId, person).map(({id}) => [
        id,
        {memberUserIds: readRoleMemberIds(database, groupId, id)},
      ]),
    )
  },

  roleDetails: (payload, call) => {
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const roleId = readId(payload, 'roleId')
    const role = readRoles(database, groupId).find(({id}) => id === roleId)
    const isShown = readShownRoles(database, groupId, call.person).some(({id}) => id === roleId)
    const mayLead = isLeader(database, groupId, call.person)
    const hasInviteLink = isRoleOffered(database, groupId, roleId)
    const canSeeContent =
      isShown &&
      (mayLead || (call.person !== null && isAdmitted(database, groupId, call.person.userId)))
    if (!role || !(isShown || hasInviteLink)) {
      throw new FunctionError('not-found', 'There is no such role')
    }
    const {exclusiveAccess, grantedByMembershipPlans} = describeRoleAccess(
      database,
      groupId,
      roleId,
    )
    return {
      exclusiveAccess: canSeeContent ? exclusiveAccess : {benefits: [], events: [], topics: []},
      grantedByMembershipPlans,
      ...(mayLead && {hasInviteLinks: hasInviteLink}),
      memberUserIds: canSeeContent ? readRoleMemberIds(database, groupId, roleId) : [],
      role,
    }
  },
} satisfies Callables
