import {removeFromChat} from '../chat/participants.ts'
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
  'inAppBadges',
  'inbox/notifications',
  'languages',
  'notifications/inApp',
  'stripe/users',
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

/** What groups keep of a person, some of it for as long as the group exists. */
const recordsInGroups = [
  'groupFeedback',
  'communityAlumni',
  'communityInviters',
  'communityMemberPrivateInfo',
  'communityProspects',
  'memberFieldResponses',
  'takenRights',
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
  const paths = [
    ...ownRecords.map(record => `${record}/${userId}`),
    ...recordsInGroups.flatMap(record => groupIds.map(id => `${record}/${id}/${userId}`)),
  ]
  database.write(Object.fromEntries(paths.map(path => [path, null])))
  // Only now, so that whoever talked with them alone reads that the account is gone.
  for (const {thread, threadId} of chatsOf(database, userId)) {
    // Without them, the support team's would be called after the team's own helper.
    if (thread.chatType !== 'support') removeFromChat(database, threadId, thread, userId)
  }
  for (const file of files.values()) {
    // Groups keep the pictures that they were given.
    if (file.ownerId === userId && file.name.startsWith('avatars/')) deleteFile(world, file)
  }
  accounts.remove(userId)
  world.rightsChanged()
}
