import {isEmailAddress} from '../../../../components/src/model/auth/isEmailAddress.ts'
import type {PersonalInvite} from '../../../../components/src/model/invites/personalInvite.ts'
import {ZorviLinks} from '../../../../components/src/model/navigation/links/ZorviLinks.ts'
import {preventAutoLinks} from '../../content/escapeText.ts'
import type {Database} from '../../database/Database.ts'
import {HOUR} from '../../durations.ts'
import {FunctionError} from '../../FunctionError.ts'
import {newId} from '../../ids.ts'
import {invitePath, mailedPath, recordInviter, readInvite} from '../../invites/inviteRecords.ts'
import {notifyPeople} from '../../notifications/notifyPeople.ts'
import {storeInvitedPlan} from '../../payments/invitedPlans.ts'
import {hasBlockBetween} from '../../records/blocks.ts'
import {readContactIds} from '../../records/contacts.ts'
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

type InviteTarget = {
  /** "g-" and the group's id, or "event-" and the event's id */
  key: string
  name: string
  record: (inviteId: string) => Pick<PersonalInvite, 'communityId' | 'deeplink' | 'eventId'>
}

/** Uses the sender's language, because the recipient's is unknown. */
const describeInvitation = ({database}: World, target: {name: string; userId: string}) => {
  const {userId} = target
  // The recipients may not know the sender, so the names contain no links.
  const [name, sender] = [target.name, nameOf(database, userId)].map(preventAutoLinks)
  return inLanguage(
    [`${sender} invites you to ${name}`, `${sender}さんが「${name}」にあなたを招待しています`],
    readsJapanese(database, userId),
  )
}

export const mailInvitation = (
  world: World,
  {email, inviteId, ...text}: {email: string; inviteId: string; name: string; userId: string},
) => {
  const link = world.pageOrigin + ZorviLinks.PersonalInviteScreen(inviteId)
  world.sendMail(email, `${describeInvitation(world, text)}: ${link}`)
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
  for (const email of dueEmails) {
    if (!call.world.rateLimiter.consume('invitationsToOneAddress', email)) {
      heldBack.push(email)
      continue
    }
    const inviteId = newId()
    const record = target.record(inviteId)
    database.write({
      [invitePath(inviteId)]: {
        ...record,
        creationTimestamp: Date.now(),
        invitee: {email},
        owner,
        source: 'email',
        type: 'email',
      },
      [pathOf(email)]: Date.now(),
      ...(record.communityId && {
        [`invites/communityInvitees/${record.communityId}/${inviteId}`]: {email},
      }),
    })
    mailInvitation(call.world, {email, inviteId, name: target.name, userId})
  }
  return {heldBack}
}

/** Sends a preview of the invitation to the caller's own address. */
function sendPreview(call: Call, name: string) {
  const email = requireConfirmedEmail(call, 'mailedPreviews')
  const {userId} = requirePerson(call)
  call.world.sendMail(email, describeInvitation(call.world, {name, userId}))
  return null
}

const inviteToGroup = (payload: Payload, call: Call) => {
  const {groupId, profile} = requireInviter(payload, call)
  const name = profile.communityName ?? ''
  if (payload.isPreview) return sendPreview(call, name)
  return sendInvites(call, readAddresses(payload), {
    key: `g-${groupId}`,
    name,
    record: () => ({communityId: groupId, deeplink: ZorviLinks.GroupPage(groupId)}),
  })
}

export const inviteFunctions = {
  'events-sendEventInviteEmails': (payload, call) => {
    const {event, eventId} = requireInvitableEvent(payload, call)
    const name = event.name ?? ''
    if (payload.isPreview) return sendPreview(call, name)
    return sendInvites(call, readAddresses(payload), {
      key: `event-${eventId}`,
      name,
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
      notificationType: 'Prospect_Invited',
      senderId: person.userId,
      title: profile.communityName ?? '',
      userIds: [userId],
    })
    return null
  },
} satisfies Callables
