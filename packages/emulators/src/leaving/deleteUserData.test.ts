import {isBranch, type Value} from '../database/values.ts'
import {DAY, HOUR} from '../durations.ts'
import {saveEvent} from '../events/saveEvent.ts'
import {storeFile} from '../media/storedFiles.ts'
import {sendDueReminders, sendReminders} from '../notifications/reminders.ts'
import {confirmIntent, createPaymentMethod, findIntents} from '../payments/provider/provider.ts'
import {findTestCard} from '../payments/provider/testCards.ts'
import {openFoundedGroup, openTestWorld} from '../testWorld.ts'
import {openSupportChat} from '../samples/openSupportChat.ts'
import {keptRecords} from './deleteUserData.ts'

const [email, fullName, phoneNumber] = ['robin@example.com', 'Robin Vale', '+12025550177']

/** Records that mention a deleted user, and that others still need; "$" is any key. */
const keptMentions = [
  // chats with other people
  'chatMessages/$/$/content',
  'chatMessages/$/$/mentions/$/fullName',
  'chatMessages/$/$/ownerId',
  'chatUpdates/$/$/updateTargetUserId',
  'chatUpdates/$/$/updateTriggerUserId',
  'messages/$/$/$/mentions/$/fullName',
  'messages/$/$/$/ownerId',
  'polls/byChat/$/$/createdBy',
  'reactions/$/$/userId',
  'threads/$/ownerId',
  'threadUpdates/$/$/$/updateTargetUserId',
  'threadUpdates/$/$/$/updateTriggerUserId',
  // groups, and the attendees of their events
  'communityAdminMetrics/$/rawEvents/$/userId',
  'documents/$/ownerId',
  'eSignatures/$/email',
  'eSignatures/$/fullName',
  'eSignatures/$/phoneNumber',
  'eSignatures/$/userId',
  'events/v2/$/ownerId',
  'mediaAlbums/$/$/media/ownerId',
  // groups without members
  'communities/$/ownerId',
  // deletions that offline devices still have to apply
  'deletions/communityScoped/$/$/memberId',
  // the accounting of people whom they paid
  'paymentProvider/customers/$/userId',
  'paymentProvider/intents/$/purpose/userId',
  'paymentProvider/invoices/$/userId',
  'stripe/communityPayments/$/$/payerUserId',
  'stripe/userPayments/$/$/payerUserId',
  // support chats, which the support team sees under the user's name
  'chatMembers/$',
  'threads/$',
  'userChatState/support/$/$',
  // reports of problems
  'issueReports/$/entityId',
  'issueReports/$/reporterId',
  // other people's address books
  'uploadedContacts/$/$/$',
]

/** Creates a user who has used all features of the app. */
async function openLife() {
  const founded = await openFoundedGroup()
  const {call, group, join, leader, visitor, world} = founded
  const {accounts, database} = world
  const {userId} = accounts.add({email, phoneNumber})
  const [firstName, lastName] = fullName.split(' ')
  database.write({[`userSettings/${userId}`]: {email, firstName, fullName, lastName, phoneNumber}})
  const act = <Answer = unknown>(name: string, data: object = {}) =>
    call<Answer>(userId, name, data)
  const asLeader = <Answer = unknown>(name: string, data: object) =>
    call<Answer>(leader, name, data)
  const newCard = () =>
    createPaymentMethod(database, {
      ...findTestCard('4242424242424242')!,
      expiresMonth: 12,
      expiresYear: 2040,
      last4: '4242',
    }).id
  const confirm = (answer: Record<string, string>) => {
    const secrets = [answer.paymentIntentClientSecret, answer.setupIntentClientSecret]
    const [intent] = findIntents(database, ({secret}) => secrets.includes(secret))
    confirmIntent(database, intent!, {paymentMethodId: newCard()})
  }

  await asLeader('invites-sendEmailInvites', {communityId: group, emails: [email]})
  await join(userId)
  await act('members-savePrivateInfo', {communityId: group, responses: {phoneNumber}})
  const contacts = [{name: 'Noor', phoneNumbers: ['+12025550103']}]
  await act('contacts-contactsUpdated', {contacts, installationId: 'phone'})
  await call(visitor, 'contacts-contactsUpdated', {
    contacts: [{name: fullName, phoneNumbers: [phoneNumber]}],
    installationId: 'phone',
  })

  // Roles, and what they bring.
  const role = {communityId: group, type: 'role', userIds: [userId, visitor]}
  const crew = await asLeader<string>('api-create', {...role, name: 'Crew'})
  const lost = await asLeader<string>('api-create', {...role, name: 'Lost'})
  await asLeader('api-remove', {roleId: lost, type: 'roleMember', userId})
  const roleChat = {communityId: group, roleIds: [crew], title: 'Crew', userIds: []}
  await asLeader('chat-createCommunityChat', roleChat)

  // Conversations.
  type Chat = {threadId: string}
  const {threadId} = await act<Chat>('chat-createNewChat', {userIds: [leader, visitor]})
  const {threadId: direct} = await act<Chat>('chat-createNewChat', {userIds: [leader]})
  const hello = {message: {content: 'Hello', ownerId: userId}, messageId: 'hello'}
  for (const place of [threadId, direct]) {
    await act('chat-sendNewMessage', {...hello, threadId: place})
  }
  const mentions = {[userId]: {fullName}}
  await call(leader, 'chat-sendNewMessage', {
    message: {content: `@${fullName} hello`, mentions, ownerId: leader},
    messageId: 'answer',
    threadId,
  })
  const reaction = {aggregatorId: threadId, createdAt: 1, entityId: 'answer', symbol: '👍'}
  await act('api-create', {...reaction, entityType: 'message', id: 'r1', type: 'reaction'})
  const options = {a: {order: 1, text: 'Pier'}, b: {order: 2, text: 'Café'}}
  const poll = {chatId: threadId, options, question: 'Where?'}
  await act('api-create', {poll, pollId: 'p1', type: 'poll'})
  await act('api-update', {optionId: 'a', pollId: 'p1', type: 'pollVote', vote: true})

  // Events: their own, one that they attended, one that they paid for, and one with an unfinished payment.
  const soon = Date.now() + HOUR / 3
  const plan = (by: string, event: object) =>
    call<string>(by, 'events-createEvent', {event: {timestamp: soon, ...event}})
  const curry = await plan(userId, {communityId: '', name: 'Curry'})
  await act('events-sendEventUserInvites', {eventId: curry, userIds: [visitor]})
  const walk = await plan(leader, {attendeeQuestions: 'Cake?', communityId: group, name: 'Walk'})
  await act('events-updateOneRsvp', {eventId: walk, rsvpStatus: 'yes', userId})
  await act('events-updateRsvpMessage', {eventId: walk, message: 'Cake'})
  await asLeader('events-checkInAttendee', {checkedIn: true, eventId: walk, userId})
  const storagePath = `mediaAlbum/${walk}/photo`
  const photo = {bucket: 'b', bytes: Buffer.from('A'), contentType: 'image/png', ownerId: userId}
  storeFile(world, {...photo, name: storagePath})
  await act('api-create', {
    albumId: walk,
    media: [
      {
        mediaId: 'photo',
        storageBucket: 'b',
        storagePath,
        thumbnail: {url: 'data:image/png;base64,A'},
      },
    ],
    type: 'mediaAlbumEntries',
    uploadSource: 'MediaAlbum',
  })
  const isOver = {timestamp: Date.now() - 5 * HOUR, timestampEnd: Date.now() - 4 * HOUR}
  database.write(
    Object.fromEntries(
      Object.entries(isOver).map(([field, time]) => [`events/v2/${walk}/${field}`, time]),
    ),
  )
  const feedback = {rating: 5, testimonialText: 'Good'}
  await act('feedback-submitFeedback', {communityId: group, eventId: walk, feedback})
  await act('feedback-submitFeedback', {communityId: group, feedback})
  const ticket = {registrationTypeId: 'ticket'}
  for (const eventId of ['paid', 'begun']) {
    saveEvent(database, eventId, {
      billingCutoffHours: -1,
      communityId: 'sample-runners',
      currency: 'usd',
      hostUserIds: {[leader]: true},
      name: 'Dinner',
      registrationTypes: {ticket: {cap: 3, order: 1, priceInCents: 1000}},
      requiresCommunitySignUp: false,
      timestamp: Date.now() + 2 * DAY,
    })
    const data = {...ticket, eventId, paymentMethodId: newCard()}
    const begun = await act<Record<string, string>>('stripe-createEventPaymentIntent', data)
    if (eventId === 'begun') continue
    confirm(begun)
    await act('events-saveEventPayment', {...ticket, eventId})
  }
  for (let hour = 0; hour < 24; hour++) sendDueReminders(world, Date.now() + hour * HOUR)

  // A paid membership, a disputed payment, a signed waiver, a request to join.
  confirm(await act('stripe-createSetupIntent'))
  const climbers = {communityId: 'sample-climbers', priceId: 'climbers-monthly', source: 'user'}
  await act('stripe-createSubscription', climbers)
  database.write({[`stripe/incompletePayments/${userId}/old`]: {amountInCents: 1000}})
  await act('stripe-saveDisputedPayment', {paymentId: 'old', rationale: 'Why?'})
  const signature = {communityId: 'sample-exchange', documentId: 'sample-exchange-waiver'}
  await act('members-joinCommunity', {communityId: signature.communityId})
  await act('waivers-saveESignature', signature)
  await act('members-requestToJoin', {communityId: 'sample-garden'})

  // Topics of a whole group, and the support chat.
  const topic = {communityId: 'sample-runners', threadId: 'sample-general'}
  await act('members-joinCommunity', {communityId: topic.communityId})
  const subscription = `threadState/${userId}/${topic.communityId}/${topic.threadId}`
  database.write({[`${subscription}/currentState`]: 'subscribed'})
  await act('threads-sendNewMessage', {...hello, ...topic})
  const called = {content: 'Hi', mentions, ownerId: leader}
  await asLeader('threads-sendNewMessage', {...topic, message: called, messageId: 'called'})
  openSupportChat(database, userId)

  // Blocks and reports, by and about the user.
  const block = {type: 'userBlock'}
  await act('api-create', {...block, userId: 'sample-neighbour-05'})
  await call('sample-neighbour-06', 'api-create', {...block, userId})
  await act('trustSafety-reportIssue', {entityId: visitor, entityType: 'user'})
  await call(visitor, 'trustSafety-reportIssue', {entityId: userId, entityType: 'user'})
  database.write({[`communityBans/sample-choir/${userId}`]: Date.now()})

  // Their own group, with a page and a question to its assistant.
  const own = await act<{communityId: string}>('community-createCommunity', {name: 'Alone'})
  database.write({
    [`communityProfiles/${own.communityId}/hasGroupSearch`]: true,
    'documents/page': {communityId: own.communityId, ownerId: userId, title: 'Plan'},
  })
  const question = {communityId: own.communityId, content: `What of ${fullName}?`}
  await act('api-create', {...question, type: 'groupSearchMessage'})
  await act('invites-sendEmailInvites', {communityId: own.communityId, emails: ['a@b.example']})
  return {...founded, act, userId}
}

/** Finds all paths whose key or value contains the text. */
const findText = (value: Value, text: string, place = ''): string[] =>
  isBranch(value)
    ? Object.entries(value).flatMap(([key, child]) => {
        const path = place ? `${place}/${key}` : key
        return [...(key.includes(text) ? [path] : []), ...findText(child, text, path)]
      })
    : String(value).includes(text)
      ? [place]
      : []

it('deletes all data of a user, except for the records listed as kept', async () => {
  const {act, userId, world} = await openLife()
  const photos = [...world.files.keys()]
  expect(photos).not.toEqual([])
  const customerId = world.database.read<string>(`stripe/users/${userId}/customerId`) ?? ''
  await act('user-deleteAccount')
  // Groups keep the photos that the user uploaded for them.
  expect([...world.files.keys()]).toEqual(photos)
  // The payment provider deletes their card.
  expect(findText(world.database.get(['paymentProvider', 'methods']), customerId)).toEqual([])
  // Their paid place stays on the hosts' list, which is used for reminders.
  sendReminders(world, 'dayOf', Date.now() + 2 * DAY - 1000)
  const personalTexts = [
    userId,
    email,
    Buffer.from(email).toString('base64url'),
    fullName,
    phoneNumber,
  ]
  const found = personalTexts.flatMap(text => findText(world.database.get([]), text))
  const kept = [...Object.keys(keptRecords), ...keptMentions]
  const patternOf = (place: string) =>
    new RegExp(`^${place.replaceAll('$user', userId).replace(/\$/g, '[^/]+')}$`)
  const patterns = kept.map(place => ({isHere: patternOf(place), place}))
  expect(found.filter(path => !patterns.some(({isHere}) => isHere.test(path)))).toEqual([])
  // The lists contain no entry that matches nothing.
  const unused = patterns.filter(({isHere}) => !found.some(path => isHere.test(path)))
  expect(unused.map(({place}) => place)).toEqual([])
})

it('removes a join request from the leaders’ badges', async () => {
  const {call, world} = openTestWorld()
  const badge = 'inAppBadges/sample-leader/communityBottomNavBadges/sample-garden/members'
  const before = world.database.read(badge)
  await call('sample-visitor', 'members-requestToJoin', {communityId: 'sample-garden'})
  expect(world.database.read(badge)).not.toBe(before)
  await call('sample-visitor', 'user-deleteAccount')
  expect(world.database.read(badge)).toBe(before)
})
