import {
  matchesSearch,
  NormalizeForSearch,
} from '../../../components/src/translations/textHelpers.ts'
import {isRecord} from '../checks.ts'
import {FunctionError} from '../FunctionError.ts'
import {canInvite} from '../invites/inviteRecords.ts'
import {isAdmitted} from '../records/admission.ts'
import {hasBlocked} from '../records/blocks.ts'
import {
  contactKey,
  lastTenDigits,
  numberOfKey,
  readContactIds,
  readContactNames,
  readFirstNumbers,
  readUploadedNumbers,
} from '../records/contacts.ts'
import {readGroup} from '../records/groups.ts'
import {findMember, isBanned} from '../records/membership.ts'
import type {MemberRecord} from '../records/membership.ts'
import {readSettings} from '../records/people.ts'
import {enforceLimit, readId, readText, readTexts, requirePerson} from './callable.ts'
import type {Call, Callables, Payload} from './callable.ts'
import {requireGroup} from './groups/requireGroup.ts'

/** Of larger address books, only a part is stored: more changes than this aren't allowed in a day. */
const maxNumbers = 5000

const readContacts = (payload: Payload) =>
  (Array.isArray(payload.contacts) ? payload.contacts : []).filter(isRecord).map(contact => ({
    keys: readTexts(contact, 'phoneNumbers')
      .map(contactKey)
      .filter(key => lastTenDigits(key) !== ''),
    name: readText(contact, 'name'),
  }))

export const contactFunctions = {
  'contacts-contactsUpdated': (payload, call) => {
    const {userId} = requirePerson(call)
    const installationId = readId(payload, 'installationId')
    const {database} = call.world
    const path = `uploadedContacts/${userId}/${installationId}`
    const contacts = readContacts(payload)
    const numbers = Object.fromEntries(
      contacts.flatMap(({keys, name}) => keys.map(key => [key, name])).slice(0, maxNumbers),
    )
    const firstNumbers = Object.fromEntries(
      contacts.flatMap(({keys: [first, ...others]}) => others.map(key => [key, first])),
    )
    const previous = database.read<Record<string, string>>(path) ?? {}
    // Limits changes: by uploading random numbers, a user could find out whose they are.
    const changed = new Set(Object.keys(previous)).symmetricDifference(
      new Set(Object.keys(numbers)),
    )
    if (changed.size > 0) {
      enforceLimit(call, 'contactUploads')
      enforceLimit(call, 'changedContacts', {amount: changed.size})
    }
    database.write({
      [path]: numbers,
      [`firstContactNumbers/${userId}/${installationId}`]: firstNumbers,
      [`userSettings/${userId}/contactsEnabled`]: true,
    })
    return null
  },
} satisfies Callables

export function requireInviter(payload: Payload, call: Call) {
  const person = requirePerson(call)
  const {groupId, profile} = requireGroup(payload, call)
  if (!canInvite(call.world.database, groupId, person)) {
    throw new FunctionError('permission-denied', 'Only for users who can invite to the group')
  }
  return {groupId, person, profile}
}

const dismissedPath = (userId: string, groupId: string) =>
  `dismissedRecommendations/${userId}/${groupId}`

/** Searches by name among members of the caller's groups. */
function searchFellowMembers(payload: Payload, call: Call) {
  const {userId} = requirePerson(call)
  const {database} = call.world
  const query = readText(payload, 'query')
  const normalizedQuery = NormalizeForSearch(query)
  const people = new Map<string, MemberRecord>()
  for (const groupId of Object.keys(readSettings(database, userId).communities ?? {})) {
    if (!isAdmitted(database, groupId, userId)) continue
    const members = database.read<Record<string, MemberRecord>>(`communityActiveMembers/${groupId}`)
    for (const [id, member] of Object.entries(members ?? {})) people.set(id, member)
  }
  const users = [...people]
    .filter(
      ([id, {fullName = ''}]) =>
        id !== userId &&
        matchesSearch(fullName, normalizedQuery) &&
        !hasBlocked(database, id, userId) &&
        !hasBlocked(database, userId, id),
    )
    .map(([id, {fullName, profilePhotoUrl}]) => ({
      fullName,
      profilePhotoUri: profilePhotoUrl ?? '',
      userId: id,
    }))
  return {query, users}
}

export const contactFetchTypes = {
  /** Contacts that the caller can invite to the group; those with an account come first. */
  inviteRecommendations: (payload, call) => {
    const {
      groupId,
      person: {userId},
    } = requireInviter(payload, call)
    const {database} = call.world
    const dismissed = database.read<Record<string, true>>(dismissedPath(userId, groupId)) ?? {}
    const names = readContactNames(database, userId)
    const contactIds = [...names.keys()]
    const ownNumber = readSettings(database, userId).phoneNumber
    const blocked = Object.keys(database.read<object>(`userBlocks/${userId}`) ?? {})
    // Address books often contain the user's own number.
    const excludedNumbers = new Set(
      [userId, ...contactIds, ...blocked].flatMap(id => {
        const {phoneNumber = ''} = readSettings(database, id)
        return phoneNumber ? [phoneNumber, lastTenDigits(phoneNumber)] : []
      }),
    )
    const people = contactIds
      .filter(
        id =>
          !dismissed[id] && !findMember(database, groupId, id) && !isBanned(database, groupId, id),
      )
      // Names from the caller's address book: otherwise, uploading random numbers would reveal some.
      .map(id => ({contactBookName: names.get(id), userId: id}))
    const uploaded = readUploadedNumbers(database, userId)
    // Excluded contacts can have other numbers, too. Names don't identify them: two contacts can have the same.
    const firstNumbers = readFirstNumbers(database, userId)
    const firstNumberOf = (key: string) => firstNumbers[key] ?? key
    const excludedContacts = new Set(
      Object.keys(uploaded)
        .filter(key =>
          [numberOfKey(key, ownNumber), lastTenDigits(key)].some(number =>
            excludedNumbers.has(number),
          ),
        )
        .map(firstNumberOf),
    )
    const numbers = Object.entries(uploaded)
      .filter(([key]) => !excludedContacts.has(firstNumberOf(key)))
      .map(([key, contactBookName]) => ({contactBookName, phoneNumberLast10: lastTenDigits(key)}))
      .filter(({phoneNumberLast10: number}) => !dismissed[number])
    return {users: [...people, ...numbers]}
  },

  /**
   * With a query, searches members of the caller's groups by name. With a group, returns the caller's
   * contacts in it.
   */
  myContacts: (payload, call) => {
    if ('query' in payload) return searchFellowMembers(payload, call)
    const {userId} = requirePerson(call)
    const {groupId} = requireGroup(payload, call)
    const {database} = call.world
    const isFellowMember = findMember(database, groupId, userId) !== null
    // Otherwise anybody could check whether a phone number belongs to a member of a private group.
    if (readGroup(database, groupId)?.isPrivate && !isFellowMember) return {users: []}
    const members = [...readContactIds(database, userId)].filter(id => {
      const member = findMember(database, groupId, id)
      const isShown = database.read(`userProfiles/${id}/groups/${groupId}`) === true
      return member && !member.hidden && (isFellowMember || isShown)
    })
    return {users: members.map(id => ({userId: id}))}
  },
} satisfies Callables

export const contactRemoveTypes = {
  inviteRecommendation: (payload, call) => {
    const {
      groupId,
      person: {userId},
    } = requireInviter(payload, call)
    const key = readText(payload, 'userId') || readId(payload, 'phoneNumberLast10')
    call.world.database.write({[`${dismissedPath(userId, groupId)}/${key}`]: true})
    return null
  },
} satisfies Callables
