import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import type {AppNotification} from '../notifications/notifyPeople.ts'
import {isUnpaid} from '../records/admission.ts'
import {readGroup} from '../records/groups.ts'
import {findMember} from '../records/membership.ts'
import type {BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {describeDay} from './dayTexts.ts'
import {membershipStatusPath} from './memberships.ts'
import type {MembershipStatus} from './paymentRecords.ts'

type DuesNotice = Pick<AppNotification, 'body' | 'isMailedTo' | 'isVital' | 'notificationType'>

const duesNotices = {
  exemption: {
    body: [
      'You are no longer exempt from membership fees. Choose a plan to continue with the group.',
      '会費の免除が終了しました。グループの利用を続けるには、プランを選んでください。',
    ],
    notificationType: 'Membership_TierChanged',
  },
  freeEntry: {
    body: [
      'The group now asks its members for a paid membership. Choose a plan to continue with the group.',
      'このグループは会費制になりました。グループの利用を続けるには、プランを選んでください。',
    ],
    notificationType: 'Membership_TierChanged',
  },
  membership: {
    body: [
      'Your membership has ended, since its payment never went through. You can choose a plan at any time.',
      'お支払いが完了しなかったため、メンバーシップが終了しました。プランはいつでも選べます。',
    ],
    notificationType: 'Membership_Unpaid',
  },
  plan: {
    body: [
      'Your membership has ended, since the group no longer has its plan. You can choose another one at any time.',
      'ご利用のプランがなくなったため、メンバーシップが終了しました。別のプランはいつでも選べます。',
    ],
    notificationType: 'Membership_Unpaid',
  },
  trial: {
    body: [
      'Your free trial has ended. Choose a membership plan to continue with the group.',
      '無料トライアルが終了しました。グループの利用を続けるには、プランを選んでください。',
    ],
    notificationType: 'Membership_FreeTrialExpired',
  },
} satisfies Record<string, DuesNotice>

/** Texts for members who have a free trial before they have to choose a plan. */
const beforeTrial = {
  exemptionBeforeTrial: [
    'You are no longer exempt from membership fees.',
    '会費の免除が終了しました。',
  ],
  freeEntryBeforeTrial: [
    'The group now asks its members for a paid membership.',
    'このグループは会費制になりました。',
  ],
} satisfies Record<string, BilingualText>

/** Why a member has to choose a plan. */
export type DuesReason =
  | {trialEnd: number; type: keyof typeof beforeTrial; zone: string}
  | {type: keyof typeof duesNotices}

function describe(ending: DuesReason): DuesNotice {
  if (!('trialEnd' in ending)) return duesNotices[ending.type]
  const [reason, reasonInJapanese] = beforeTrial[ending.type]
  const [day, dayInJapanese] = describeDay(ending.trialEnd, ending.zone)
  return {
    body: [
      `${reason} Your free trial lasts until ${day}.`,
      `${reasonInJapanese}${dayInJapanese}まで無料トライアルを利用できます。`,
    ],
    notificationType: 'Membership_TierChanged',
  }
}

const endedMembership: DuesNotice['body'] = [
  'Your membership has ended. Choose a plan to continue with the group.',
  'メンバーシップが終了しました。グループの利用を続けるには、プランを選んでください。',
]

const reminders: Partial<Record<string, DuesNotice['body']>> = {
  canceled_unpaid: endedMembership,
  past_due: ['Your membership payment is past due.', '会費のお支払い期限が過ぎています。'],
  past_due_unpaid: endedMembership,
  trial_expired: duesNotices.trial.body,
}

/**
 * Notifies a member who checked in without a paid membership, so that hosts don't have to bring it up.
 * Returns whether a notification was sent.
 */
export function remindOfDues(world: World, groupId: string, userId: string) {
  const {database} = world
  if (!groupId || !findMember(database, groupId, userId)) return false
  const {status = ''} = database.read<MembershipStatus>(membershipStatusPath(groupId, userId)) ?? {}
  const body = reminders[status]
  // The group may no longer require a membership.
  if (!body || (status !== 'past_due' && !isUnpaid(database, groupId, userId))) return false
  notifyMembers(world, groupId, [userId], {
    body,
    notificationType: 'Event_AttendedWithoutMembership',
  })
  return true
}

/** Notifies members that they have to choose a plan to keep access, and why. */
export function notifyToChoosePlan(
  world: World,
  groupId: string,
  userIds: readonly string[],
  ending: DuesReason,
) {
  const members = userIds.filter(userId => findMember(world.database, groupId, userId))
  if (members.length === 0) return
  notifyMembers(world, groupId, members, {
    ...describe(ending),
    isMailedTo: () => true,
    isVital: true,
  })
}

/** Notifies members who have different reasons; those with the same one together. */
export function notifyEachToChoosePlan(
  world: World,
  groupId: string,
  members: readonly {duesReason?: DuesReason; userId: string}[],
) {
  const membersByReason = Map.groupBy(members, ({duesReason}) => JSON.stringify(duesReason))
  for (const group of membersByReason.values()) {
    const userIds = group.map(({userId}) => userId)
    if (group[0]?.duesReason) notifyToChoosePlan(world, groupId, userIds, group[0].duesReason)
  }
}

function notifyMembers(
  world: World,
  groupId: string,
  userIds: readonly string[],
  notice: DuesNotice,
) {
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    ...notice,
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.MyAccount_GroupSettings_Membership(groupId),
    inboxId: `membership_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    title: communityName,
    userIds,
  })
}
