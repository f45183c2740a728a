import {removeFromChat} from '../chat/participants.ts'
import {seatForgiven} from '../chat/roleHolders.ts'
import {chatsOf} from '../chat/threads.ts'
import type {Database} from '../database/Database.ts'
import {giveUpPlaces, leaveOwnEvents} from '../events/leaveEvents.ts'
import {forgetInInvites} from '../invites/inviteRecords.ts'
import {deleteFile} from '../media/storedFiles.ts'
import {hideSender} from '../notifications/hideSender.ts'
import {leaveAndTell} from '../notifications/tellOfPeople.ts'
import {readCustomer} from '../payments/paymentRecords.ts'
import {cancelIntents} from '../payments/provider/provider.ts'
import {readSettings} from '../records/people.ts'
import type {World} from '../World.ts'

const ownRecords = [
  'answers',
  'auth/pendingEmailVerificationByUser',
  'dismissedRecommendations',
  'eSignatureSummaries/byUser',
  'eventReadAcls',
  'inAppBadges',
  'inbox/notifications',
  'iosBadgeCounts',
  'languages',
  'notifications/inApp',
  'stripe/users',
  'threadState',
  'unseenNews',
  'uploadedContacts',
  'userDevices',
  'userImpressions',
  'userImpressionsByCommunity',
  'userInteractions',
  'userInteractionsByCommunity',
  'userProfiles',
  'userSettings',
]

/** Each thread there has a place of its own, which most of them give up when the person leaves it. */
const chatStates = ['benefit', 'direct', 'event', 'group'].map(kind => `userChatState/${kind}`)

const payments = 'the books of those whom they paid'

/** What stays under their id all the same, and for whom. */
export const keptRecords: Readonly<Record<string, string>> = {
  'stripe/eventPayments/$group/$/$user': payments,
  'stripe/incompletePayments/$user': payments,
  'stripe/subscriptions/byGroup/$group/$user': payments,
  'stripe/subscriptions/byUser/$user': payments,
  'stripe/subscriptions/membershipStatus/$group/$user': payments,
  'stripe/userPayments/$user': payments,
  'userChatState/support/$user': 'the support team, which reads on what was said',
}

/** What groups keep of a person, some of it for as long as the group exists. */
const recordsInGroups = [
  'groupFeedback',
  'communityAlumni',
  'communityInviters',
  'communityMemberPrivateInfo',
  'communityProspects',
  'memberFieldResponses',
  'stripe/subscriptions/membershipPlanAssignments',
  'stripe/subscriptions/membershipPlanRequests',
]

/** What they told a group's organizers stays, without their name. */
function hideSubmitter(database: Database, groupId: string, userId: string) {
  const list = `communityFeedback/${groupId}`
  const own = Object.entries(database.read<Record<string, {userId?: string}>>(list) ?? {}).filter(
    ([, feedback]) => feedback.userId === userId,
  )
  const hidden = {anonymous: true, submitter: null, userId: 'anonymous'}
  const changes = own.flatMap(([id]) =>
    Object.entries(hidden).map(([field, value]) => [`${list}/${id}/${field}`, value]),
  )
  if (changes.length > 0) database.write(Object.fromEntries(changes))
}

/** Takes a person's account, and what stands under their name, out of the world. */
export function forgetPerson(world: World, userId: string) {
  const {accounts, database, files} = world
  const {communities = {}} = readSettings(database, userId)
  // Nobody is rung to hear what they lose with their own account.
  database.write({[`userDevices/${userId}`]: null})
  for (const groupId of Object.keys(communities)) leaveAndTell(world, groupId, userId)
  leaveOwnEvents(world, userId)
  forgetInInvites(database, userId)
  hideSender(database, userId)
  // Others host their events by now.
  giveUpPlaces(database, userId)
  // A purchase that its bank still asks about would bring a nameless member back, and charge them.
  const {customerId} = readCustomer(database, userId)
  if (customerId) cancelIntents(database, customerId)
  // Its card leaves the payment provider too.
  database.write({[`stripe/users/${userId}/paymentMethod`]: null})
  const groupIds = Object.keys(database.read<object>('communities') ?? {})
  for (const groupId of groupIds) hideSubmitter(database, groupId, userId)
  // It ties what they said without their name to them.
  const eventIds = Object.keys(database.read<object>('eventFeedback') ?? {})
  const paths = [
    ...ownRecords.map(record => `${record}/${userId}`),
    ...eventIds.map(id => `eventFeedback/${id}/${userId}`),
    ...recordsInGroups.flatMap(record => groupIds.map(id => `${record}/${id}/${userId}`)),
  ]
  database.write(Object.fromEntries(paths.map(path => [path, null])))
  // Only now, so that whoever talked with them alone reads that the account is gone.
  for (const {thread, threadId} of chatsOf(database, userId)) {
    // Without them, the support team's would be called after the team's own helper.
    if (thread.chatType !== 'support') removeFromChat(database, threadId, thread, userId)
  }
  // Their blocks go with them.
  seatForgiven(database, [userId])
  database.write(Object.fromEntries(chatStates.map(record => [`${record}/${userId}`, null])))
  for (const file of files.values()) {
    // Groups keep the pictures that they were given.
    if (file.ownerId === userId && file.name.startsWith('avatars/')) deleteFile(world, file)
  }
  accounts.remove(userId)
  world.rightsChanged()
}
