import {isEmailAddress} from '../../../../components/src/model/auth/isEmailAddress.ts'
import type {PersonalInvite} from '../../../../components/src/model/invites/personalInvite.ts'
import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import {preventAutoLinks} from '../../content/escapeText.ts'
import type {Database} from '../../database/Database.ts'
import {HOUR} from '../../durations.ts'
import {describeForInvitee} from '../../events/describeForMail.ts'
import {consumeInvitationLimit} from '../../events/notifyOfEvent.ts'
import {FunctionError} from '../../FunctionError.ts'
import {newId} from '../../ids.ts'
import {
  invitePath,
  isMembersAddress,
  mailedPath,
  readInvite,
  recordInviter,
} from '../../invites/inviteRecords.ts'
import {hasNoPushes, notifyPeople} from '../../notifications/notifyPeople.ts'
import {storeInvitedPlan} from '../../payments/invitedPlans.ts'
import {hasBlockBetween} from '../../records/blocks.ts'
import {readContactIds} from '../../records/contacts.ts'
import type {Invitee} from '../../records/groupMembers.ts'
import {findMember, isBanned} from '../../records/membership.ts'
import {displayName, nameOf, readSettings} from '../../records/people.ts'
import {canMessage} from '../../records/contactRights.ts'
import {inLanguage, readsJapanese} from '../../records/readerLanguage.ts'
import {normalizeEmail} from '../../signIn/normalizeEmail.ts'
import type {World} from '../../World.ts'
import {enforceLimit, readId, readText, readTexts, requirePerson} from '../callable.ts'
import type {Call, Callables, Payload} from '../callable.ts'
import {requireInviter} from '../contactFunctions.ts'
import {requireInvitableEvent} from '../events/requireEvent.ts'
import {requireConfirmedEmail} from '../requireConfirmedEmail.ts'

const readAddresses = (payload: Payload) =>
  readTexts(payload, 'emails').map(normalizeEmail).filter(isEmailAddress)

const describeOwner = (call: Call, userId: string) => ({
  name: displayName(readSettings(call.world.database, userId)),
  userId,
})

type Invitation = {
  /** Additional lines about an event. */
  details?: readonly string[]
  name: string
  /** a path in the app */
  path: string
  userId: string
}

/** `path` is the page of the group or event, which previews link to. Invitations have their own links. */
type InviteTarget = Omit<Invitation, 'userId'> & {
  /** for invitations to a group */
  groupId?: string
  /** "g-" and the group's id, or "event-" and the event's id */
  key: string
  record: (inviteId: string) => Pick<PersonalInvite, 'communityId' | 'deeplink' | 'eventId'>
}

/** Whether the address is confirmed by a user who has blocked the sender, or whom the sender has blocked. */
const isBlockedAddress = ({accounts, database}: World, address: string, senderId: string) =>
  accounts
    .all()
    .some(
      ({confirmedEmail, email, userId}) =>
        (email === address || confirmedEmail === address) &&
        hasBlockBetween(database, userId, senderId),
    )

/** Uses the sender's language, because the recipient's is unknown. */
export function mailInvitation(
  world: World,
  email: string,
  {details = [], name, path, userId}: Invitation,
) {
  // The sender isn't told.
  if (isBlockedAddress(world, email, userId)) return
  const sender = nameOf(world.database, userId)
  const invitation = inLanguage(
    [`${sender} invites you to ${name}`, `${sender}さんが「${name}」にあなたを招待しています`],
    readsJapanese(world.database, userId),
  )
  // The recipients may not know the sender, so the names contain no links.
  const lines = [invitation, ...details].map(preventAutoLinks)
  world.sendMail(email, [...lines, world.pageOrigin + path].join('\n'))
}

/**
 * Creates a separate invitation for each address, which also works if the e-mail is forwarded. Sends one
 * e-mail per hour to each address and target, so that a repeated call sends none twice. Returns the
 * addresses that were skipped.
 */
function sendInvites(call: Call, emails: readonly string[], target: InviteTarget) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const owner = describeOwner(call, userId)
  const pathOf = (email: string) => mailedPath(target.key, email)
  const isDue = (email: string) => Date.now() - (database.read<number>(pathOf(email)) ?? 0) >= HOUR
  const addresses = [...new Set(emails)]
  const dueEmails = addresses.filter(isDue)
  const heldBack = addresses.filter(email => !isDue(email))
  enforceLimit(call, 'invitations', {amount: dueEmails.length})
  const {groupId = ''} = target
  const inviteeList = `invites/communityInvitees/${groupId}`
  const invitees = (groupId && database.read<Record<string, Invitee>>(inviteeList)) || {}
  for (const email of dueEmails) {
    if (!call.world.rateLimiter.consume('invitationsToOneAddress', email)) {
      heldBack.push(email)
      continue
    }
    database.write({[pathOf(email)]: Date.now()})
    // Members don't need an invitation. The response is the same, so that it doesn't reveal whose address it is.
    if (groupId && isMembersAddress(call.world, groupId, email)) continue
    // People who are invited again get the same link, and stay in the list of invited people once.
    const pendingId = Object.keys(invitees).find(id => invitees[id]?.email === email)
    const inviteId = pendingId ?? newId()
    database.write({
      [invitePath(inviteId)]: {
        ...target.record(inviteId),
        creationTimestamp: Date.now(),
        invitee: {email},
        owner,
        source: 'email',
        type: 'email',
      },
      ...(groupId && {[`${inviteeList}/${inviteId}/email`]: email}),
    })
    const path = ZorviLinks.PersonalInviteScreen(inviteId)
    mailInvitation(call.world, email, {...target, path, userId})
  }
  return {heldBack}
}

/** Sends the invitation to the addresses, or a preview of it to the caller's own address. */
function inviteByMail(payload: Payload, call: Call, target: InviteTarget) {
  if (!payload.isPreview) return sendInvites(call, readAddresses(payload), target)
  const email = requireConfirmedEmail(call, 'mailedPreviews')
  mailInvitation(call.world, email, {...target, userId: requirePerson(call).userId})
  return null
}

const inviteToGroup = (payload: Payload, call: Call) => {
  const {groupId, profile} = requireInviter(payload, call)
  const path = ZorviLinks.GroupPage(groupId)
  return inviteByMail(payload, call, {
    groupId,
    key: `g-${groupId}`,
    name: profile.communityName ?? '',
    path,
    record: () => ({communityId: groupId, deeplink: path}),
  })
}

export const inviteFunctions = {
  'events-sendEventInviteEmails': (payload, call) => {
    const {event, eventId, person} = requireInvitableEvent(payload, call)
    return inviteByMail(payload, call, {
      details: describeForInvitee(call.world.database, event, person.userId),
      key: `event-${eventId}`,
      name: event.name ?? '',
      path: ZorviLinks.Event_Details(event.communityId, eventId),
      record: inviteId => ({
        deeplink: ZorviLinks.Event_Details(event.communityId, eventId, inviteId),
        eventId,
      }),
    })
  },

  /**
   * Accepts an invitation before a purchase, which then uses it, or for a member whose e-mail invitation
   * is still pending.
   */
  'invites-acceptInvite': (payload, call) => {
    const {userId} = requirePerson(call)
    const inviteId = readId(payload, 'inviteId')
    if (!readInvite(call.world.database, inviteId)) {
      throw new FunctionError('not-found', 'This invite no longer exists')
    }
    storeInvitedPlan(call.world.database, userId, inviteId)
    recordInviter(call.world.database, userId, inviteId)
    return null
  },

  'invites-sendEmailInvites': inviteToGroup,
  'invites-sendGroupInviteEmails': inviteToGroup,
} satisfies Callables

const findPendingInvite = (
  call: Call,
  userId: string,
  {groupId, ownerId}: {groupId: string; ownerId: string},
) => {
  const {database} = call.world
  const pending = database.read<Record<string, true>>(`userSettings/${userId}/personalInviteIds`)
  return Object.keys(pending ?? {}).find(inviteId => {
    const invite = readInvite(database, inviteId)
    return invite?.communityId === groupId && invite.owner?.userId === ownerId
  })
}

/** Users can invite people they can message, and contacts from their address book. */
const canInviteUser = (database: Database, from: string, to: string) =>
  canMessage(database, from, to) ||
  (!hasBlockBetween(database, from, to) && readContactIds(database, from).has(to))

export const inviteCreateTypes = {
  /** Invites a user who has an account. A repeated call creates no second invitation. */
  personalInvite: (payload, call) => {
    const {groupId, person, profile} = requireInviter(payload, call)
    const userId = readId(payload, 'userId')
    const {world} = call
    const {database} = world
    const cannotInvite =
      findMember(database, groupId, userId) !== null ||
      isBanned(database, groupId, userId) ||
      !canInviteUser(database, person.userId, userId)
    if (cannotInvite) return null
    const existing = findPendingInvite(call, userId, {groupId, ownerId: person.userId})
    if (existing) return null
    enforceLimit(call, 'invitations')
    const inviteId = newId()
    const owner = describeOwner(call, person.userId)
    database.write({
      [invitePath(inviteId)]: {
        communityId: groupId,
        creationTimestamp: Date.now(),
        deeplink: ZorviLinks.GroupPage(groupId),
        owner,
        source: readText(payload, 'context'),
        type: 'personal',
      },
      [`userSettings/${userId}/personalInviteIds/${inviteId}`]: true,
    })
    notifyPeople(world, {
      body: [
        `${owner.name} invites you to ${profile.communityName}`,
        `${owner.name}さんが「${profile.communityName}」にあなたを招待しています`,
      ],
      channelId: 'miscellaneousImportant',
      deepLink: ZorviLinks.PersonalInviteScreen(inviteId),
      inboxId: `invite_${inviteId}`,
      inboxPicture: {userId: person.userId},
      isMailedTo: hasNoPushes(world),
      notificationType: 'Prospect_Invited',
      senderId: person.userId,
      title: profile.communityName ?? '',
      userIds: consumeInvitationLimit(world, person.userId, userId) ? [userId] : [],
    })
    return null
  },
} satisfies Callables
