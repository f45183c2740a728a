import {ZorviLinks} from '../../../components/src/model/navigation/links/ZorviLinks.ts'
import {notifyPeople} from '../notifications/notifyPeople.ts'
import {readGroup} from '../records/groups.ts'
import type {World} from '../World.ts'
import type {MembershipStatus} from './paymentRecords.ts'

const owing = ['canceled_unpaid', 'past_due', 'past_due_unpaid', 'trial_expired']

/** Whoever checks in without a membership hears of it from here: hosts are told that they need not ask. */
export function remindOfDues(world: World, groupId: string, userId: string) {
  if (!groupId) return
  const {status = ''} =
    world.database.read<MembershipStatus>(
      `stripe/subscriptions/membershipStatus/${groupId}/${userId}`,
    ) ?? {}
  if (!owing.includes(status)) return
  const {communityName = '', iconUrl} = readGroup(world.database, groupId) ?? {}
  notifyPeople(world, {
    body: ['Your membership payment is past due.', '会費のお支払い期限が過ぎています。'],
    channelId: 'miscellaneousImportant',
    communityId: groupId,
    deepLink: ZorviLinks.MyAccount_GroupSettings_Membership(groupId),
    inboxId: `membership_${groupId}`,
    inboxPicture: {imageAlt: communityName, imageUri: iconUrl},
    notificationType: 'Event_AttendedWithoutMembership',
    title: communityName,
    userIds: [userId],
  })
}
