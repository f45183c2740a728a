import {removeFromChat} from '../chat/participants.ts'
import {chatsOf} from '../chat/threads.ts'
import type {Database, Path} from '../database/Database.ts'
import {isBranch, type Value} from '../database/values.ts'
import {releasePlacesOfUser, handOverPersonalEvents} from '../events/leaveEvents.ts'
import {removeUserFromInvites} from '../invites/inviteRecords.ts'
import {deleteFile} from '../media/storedFiles.ts'
import {hideSender} from '../notifications/hideSender.ts'
import {removeMemberAndNotify} from '../notifications/notifyOfMembers.ts'
import {readCustomer} from '../payments/paymentRecords.ts'
import {cancelIntents} from '../payments/provider/provider.ts'
import {readSettings} from '../records/people.ts'
import type {World} from '../World.ts'

const forHosts = 'the hosts, who see and count their attendees'
const forPayments = 'the accounting of the people whom they paid'
const forChats = 'the people whom they chatted with'

/**
 * Records under a deleted user's id that others still need, with the reason. All other records under the id
 * are deleted, including those of lists that are added later. "$" is any key.
 */
export const keptRecords: Readonly<Record<string, string>> = {
  'chatLookup/$/$user': forChats,
  'chatMembers/$/members/$user': 'the support team, which can still read the conversation',
  'chatMessages/$/$/mentions/$user': forChats,
  'disputes/$user': forPayments,
  'eSignatureSummaries/byGroup/$/$/$user': 'the group whose waiver they signed',
  'eventAttendance/v2/$/$user': forHosts,
  'eventHolds/$/$user': forPayments,
  'eventPlaces/$/$user': forHosts,
  'events/v2/$/hostUserIds/$user': 'the attendees of their event',
  'messages/$/$/$/mentions/$user': forChats,
  'pollVotes/$/$/$user': forChats,
  'stripe/eventPayments/$/$/$user': forPayments,
  'stripe/incompletePayments/$user': forPayments,
  'stripe/subscriptions/byGroup/$/$user': forPayments,
  'stripe/subscriptions/byUser/$user': forPayments,
  'stripe/subscriptions/membershipStatus/$/$user': forPayments,
  'stripe/userPayments/$user': forPayments,
  'userChatState/support/$user': 'the support team, which can still read the conversation',
}

const keptPatterns = Object.keys(keptRecords).map(path => path.split('/').slice(0, -1))

const isKept = (path: Path) =>
  keptPatterns.some(
    steps =>
      steps.length === path.length &&
      steps.every((step, index) => step === '$' || step === path[index]),
  )

/** The paths of all records that have an entry with this key. */
const findParentPaths = (value: Value, key: string, path: Path = []): Path[] =>
  isBranch(value)
    ? Object.entries(value).flatMap(([name, child]) =>
        name === key ? [path] : findParentPaths(child, key, [...path, name]),
      )
    : []

function deleteRecords(database: Database, userId: string) {
  const parentPaths = findParentPaths(database.get([]), userId).filter(path => !isKept(path))
  database.apply(parentPaths.map(path => [[...path, userId], null]))
}

/** Removes the user's name from their feedback to the group's organizers. */
function anonymizeFeedback(database: Database, groupId: string, userId: string) {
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

/** Deletes a user's account and data. */
export function deleteUserData(world: World, userId: string) {
  const {accounts, database, files} = world
  const {communities = {}, prospectiveCommunities = {}} = readSettings(database, userId)
  // First, so that the user gets neither pushes nor e-mails about their own deletion.
  database.write({
    [`userDevices/${userId}`]: null,
    [`userSettings/${userId}/notificationSettings/emailsAll`]: false,
  })
  for (const groupId of Object.keys(communities)) removeMemberAndNotify(world, groupId, userId)
  // While the leaders' badges still list the user, so that their numbers are updated.
  database.write(
    Object.fromEntries(
      Object.keys(prospectiveCommunities).map(id => [`communityProspects/${id}/${userId}`, null]),
    ),
  )
  handOverPersonalEvents(world, userId)
  removeUserFromInvites(world, userId)
  hideSender(database, userId)
  // After handing over events, since hosts keep their places.
  releasePlacesOfUser(database, userId)
  const {customerId} = readCustomer(database, userId)
  // Also deletes the card at the payment provider.
  database.write({[`stripe/users/${userId}/paymentMethod`]: null})
  const groupIds = Object.keys(database.read<object>('communities') ?? {})
  for (const groupId of groupIds) anonymizeFeedback(database, groupId, userId)
  // Deleted before the user leaves their chats, so that these show "Deleted account".
  database.write({[`userProfiles/${userId}`]: null, [`userSettings/${userId}`]: null})
  for (const {thread, threadId} of chatsOf(database, userId)) {
    // Without the user, a support chat would be named after the support team's own member.
    if (thread.chatType !== 'support') removeFromChat(database, threadId, thread, userId)
  }
  for (const file of files.values()) {
    // Groups keep the photos that the user uploaded for them.
    if (file.ownerId === userId && file.name.startsWith('avatars/')) deleteFile(world, file)
  }
  // From here on, bans and blocks are stored by the user's email addresses and phone numbers.
  accounts.remove(userId)
  deleteRecords(database, userId)
  // A purchase that still awaits the bank's confirmation would make the deleted user a member again, and
  // charge them.
  if (customerId) cancelIntents(database, customerId)
  world.emitRightsChanged()
}
