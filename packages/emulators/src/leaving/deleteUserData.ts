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

const forHosts = 'those who ran the event, and count who came'
const forPayments = 'the books of those whom they paid'
const forChats = 'those who talked with them'

/**
 * Who still needs what stands under somebody's id once their account is gone. Whatever stands elsewhere
 * under it goes with the account, also what nobody thought of here. "$" is any key.
 */
export const keptRecords: Readonly<Record<string, string>> = {
  'chatLookup/$/$user': forChats,
  'chatMembers/$/members/$user': 'the support team, which reads on what was said',
  'chatMessages/$/$/mentions/$user': forChats,
  'disputes/$user': forPayments,
  'eSignatureSummaries/byGroup/$/$/$user': 'the group whose waiver they signed',
  'eventAttendance/v2/$/$user': forHosts,
  'eventHolds/$/$user': forPayments,
  'eventPlaces/$/$user': forHosts,
  'events/v2/$/hostUserIds/$user': 'those who came to their event',
  'messages/$/$/$/mentions/$user': forChats,
  'pollVotes/$/$/$user': forChats,
  'stripe/eventPayments/$/$/$user': forPayments,
  'stripe/incompletePayments/$user': forPayments,
  'stripe/subscriptions/byGroup/$/$user': forPayments,
  'stripe/subscriptions/byUser/$user': forPayments,
  'stripe/subscriptions/membershipStatus/$/$user': forPayments,
  'stripe/userPayments/$user': forPayments,
  'userChatState/support/$user': 'the support team, which reads on what was said',
}

const keptPatterns = Object.keys(keptRecords).map(place => place.split('/').slice(0, -1))

const isKept = (place: Path) =>
  keptPatterns.some(
    steps =>
      steps.length === place.length &&
      steps.every((step, index) => step === '$' || step === place[index]),
  )

/** All places that have a record under the key. */
const findParentPaths = (value: Value, key: string, place: Path = []): Path[] =>
  isBranch(value)
    ? Object.entries(value).flatMap(([name, child]) =>
        name === key ? [place] : findParentPaths(child, key, [...place, name]),
      )
    : []

function deleteRecords(database: Database, userId: string) {
  const places = findParentPaths(database.get([]), userId).filter(place => !isKept(place))
  database.apply(places.map(place => [[...place, userId], null]))
}

/** What they told a group's organizers stays, without their name. */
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

/** Takes a person's account, and what stands under their name, out of the world. */
export function deleteUserData(world: World, userId: string) {
  const {accounts, database, files} = world
  const {communities = {}} = readSettings(database, userId)
  // Nobody is rung to hear what they lose with their own account.
  database.write({[`userDevices/${userId}`]: null})
  for (const groupId of Object.keys(communities)) removeMemberAndNotify(world, groupId, userId)
  handOverPersonalEvents(world, userId)
  removeUserFromInvites(world, userId)
  hideSender(database, userId)
  // Others host their events by now.
  releasePlacesOfUser(database, userId)
  // A purchase that its bank still asks about would bring a nameless member back, and charge them.
  const {customerId} = readCustomer(database, userId)
  if (customerId) cancelIntents(database, customerId)
  // Its card leaves the payment provider too.
  database.write({[`stripe/users/${userId}/paymentMethod`]: null})
  const groupIds = Object.keys(database.read<object>('communities') ?? {})
  for (const groupId of groupIds) anonymizeFeedback(database, groupId, userId)
  // First, so that whoever talked with them alone reads that the account is gone.
  database.write({[`userProfiles/${userId}`]: null, [`userSettings/${userId}`]: null})
  for (const {thread, threadId} of chatsOf(database, userId)) {
    // Without them, the support team's would be called after the team's own helper.
    if (thread.chatType !== 'support') removeFromChat(database, threadId, thread, userId)
  }
  for (const file of files.values()) {
    // Groups keep the pictures that they were given.
    if (file.ownerId === userId && file.name.startsWith('avatars/')) deleteFile(world, file)
  }
  // What is held against them is known by their addresses from here on.
  accounts.remove(userId)
  deleteRecords(database, userId)
  world.emitRightsChanged()
}
