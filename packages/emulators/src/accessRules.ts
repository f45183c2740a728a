import type {Path} from './database/Database.ts'
import {startsWith} from './database/Database.ts'
import {findMember, isLeader} from './records/membership.ts'
import type {Person} from './signIn/Accounts.ts'
import type {World} from './World.ts'

type Request = {
  /** what the "$" parts of the pattern stand for */
  group: string
  user: string
  person: Person | null
  /** what is to be written */
  value: unknown
  world: World
}
type Who = (request: Request) => boolean

const anyone: Who = () => true
const nobody: Who = () => false
const signedIn: Who = ({person}) => person !== null && !person.isAnonymous
const self: Who = ({person, user}) => person?.userId === user
const leader: Who = ({group, person, world}) => isLeader(world.database, group, person)
const member: Who = request =>
  leader(request) ||
  (request.person !== null &&
    findMember(request.world.database, request.group, request.person.userId) !== null)

const either =
  (...choices: Who[]): Who =>
  request =>
    choices.some(choice => choice(request))
const both =
  (...needs: Who[]): Who =>
  request =>
    needs.every(need => need(request))

const clearing: Who = ({value}) => value === null
const ofShownMember: Who = ({group, user, world}) =>
  findMember(world.database, group, user)?.hidden !== true
/** A group's short link must have been reserved for it, through its callable. */
const reservedLink: Who = ({group, value, world}) =>
  value === '' || world.database.read(`vanityUrls/${String(value)}`) === group

/**
 * Who may read and write what, from the app. The rest is closed; callables may do everything.
 * A right to a path is a right to all below it. "$user" and "$group" stand for an id, "$" for any
 * key, and "a|b" for either name.
 */
const rules: readonly (readonly [path: string, mayRead: Who, mayWrite: Who])[] = [
  // A person
  ['userSettings/$user', self, nobody],
  [
    'userSettings/$user/bio|creationTimestamp|email|firstName|fullName|goals|lastName|notificationSettings|profileLink',
    self,
    self,
  ],
  ['userSettings/$user/groupSettings/$group/notificationSettings', self, self],
  ['userSettings/$user/groupSettings/$group/onboardingRequired', self, both(self, clearing)],
  ['userSettings/$user/newGroupIds|personalInviteIds/$', self, both(self, clearing)],
  ['userSettings/$user/prospectiveCommunities/$group', self, self],
  ['userProfiles/$user', anyone, nobody],
  ['userProfiles/$user/groups/$group', anyone, self],
  ['auth/pendingEmailVerificationByUser/$user', self, nobody],
  ['userImpressions|userInteractions/$user', self, self],
  ['userImpressionsByCommunity|userInteractionsByCommunity/$user', self, self],
  ['userDevices|iosBadgeCounts/$user', self, self],
  ['inAppBadges/$user', self, nobody],
  ['notifications/inApp/$user', self, self],
  ['inbox/notifications/$user', self, nobody],
  ['networks/$', signedIn, nobody],

  // A group and its members
  ['communityProfiles/$group', anyone, nobody],
  [
    'communityProfiles/$group/communityName|description|heroImageUrl|iconUrl|locationName|newMemberSettings|requirements|timezone',
    anyone,
    leader,
  ],
  ['communityProfiles/$group/vanityUrl', anyone, both(leader, reservedLink)],
  ['communitySearchIndex', signedIn, nobody],
  ['communities/$group', member, nobody],
  ['communities/$group/name|settings', member, leader],
  ['communityMembers/$group/$user', either(self, leader, both(member, ofShownMember)), nobody],
  ['communityActiveMembers/$group', member, nobody],
  ['communityHiddenMembers|communityAlumni/$group', leader, nobody],
  ['communityProspects/$group', leader, nobody],
  ['communityProspects/$group/$user', leader, both(leader, clearing)],
  ['communityMemberPrivateInfo/$group/$user', either(self, leader), nobody],
  ['communityBadges|eventCollabSettings/$group', member, nobody],
  ['deletions/communityScoped/$group', member, nobody],
  ['memberFieldSpecs/$group', member, leader],
  ['memberFieldResponses/$group', leader, nobody],
  ['memberFieldResponses/$group/$user', member, both(self, member)],
  ['welcomeMessages/$group', member, leader],
  ['communityAdmin|communityAdminMetrics/$group', leader, leader],

  // What a session follows from its start or with each group, before its own area is built
  ['communityPhotos|communityPhotoAlbums|communityEvents|threadStateShared/$group', member, nobody],
  ['threadState/$user', self, self],
  ['eSignDocuments/byCommunity/$group', member, leader],
  ['eSignatureSummaries/byUser/$user', self, nobody],
  ['stripe/users/$user', self, nobody],
  ['stripe/users/$user/paymentMethod', self, both(self, clearing)],
  ['stripe/subscriptions/byUser/$user', self, nobody],
  ['stripe/subscriptions/membershipStatus/$group/$user', either(self, leader), nobody],
  ['stripe/subscriptions/membershipPlanAssignments/$group/$user', either(self, leader), leader],
  ['stripe/subscriptions/membershipPlanRequests/$group/$user', either(self, leader), self],
]

const patterns = rules.map(([path, read, write]) => ({
  read,
  steps: path.split('/').map(step => (step.startsWith('$') ? step : step.split('|'))),
  write,
}))

/** The ids in a path, or null when the pattern is about something else. */
function match(steps: readonly (string | string[])[], path: Path) {
  if (steps.length > path.length) return null
  const ids = {group: '', user: ''}
  for (const [index, step] of steps.entries()) {
    const key = path[index] ?? ''
    if (step === '$group') ids.group = key
    else if (step === '$user') ids.user = key
    else if (step !== '$' && !step.includes(key)) return null
  }
  return ids
}

export function isAllowed(
  world: World,
  operation: 'read' | 'write',
  path: Path,
  person: Person | null,
  value?: unknown,
): boolean {
  if (world.denials.some(denied => startsWith(path, denied))) return false
  return patterns.some(pattern => {
    const ids = match(pattern.steps, path)
    return ids !== null && pattern[operation]({...ids, person, value, world})
  })
}
