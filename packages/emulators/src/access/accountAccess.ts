/*
 * Lists the paths of a user's own records with a read and a write condition for each, mostly the
 * user themselves. The conditions look up stored data, so the answer depends on the database at
 * the time of the request. compileRules turns the list into one check and grants a request as soon
 * as any matching rule passes.
 */
import {fieldsWith} from '../../../components/src/model/auth/settings/userFields.ts'
import {readGroup} from '../records/groups.ts'
import {isValidSettingChange} from '../records/people.ts'
import {
  anyone,
  anyMember,
  allOf,
  isDeletion,
  anyOf,
  nobody,
  self,
  signedIn,
  valueMatches,
  type AccessRule,
  type Condition,
} from './conditions.ts'

/** Without this check, a late write would recreate a deleted banner with only a timestamp. */
const bannerExists: Condition = ({ids, user, world}) =>
  world.database.read(`notifications/inApp/${user}/${ids.banner}`) !== null

/**
 * A group without a record counts as public here; the rule below also demands anyMember.
 */
const isGroupPublic: Condition = ({group, world}) => !readGroup(world.database, group)?.isPrivate

/**
 * The stored value goes along, so a change can be judged against what it replaces. A write below
 * the field, such as to userSettings/u1/x/y, arrives here as the whole of x after the write.
 */
const isEditableSetting: Condition = ({ids: {field = ''}, user, value, world}) =>
  isValidSettingChange(field, value, world.database.read(`userSettings/${user}/${field}`))

/**
 * The order has no effect, and a narrower rule can only add rights. With "nobody" on
 * userSettings/$user, a write to userSettings/u1/x can still pass through the $field rule, but
 * replacing all settings at once can't.
 */
export const accountAccess: readonly AccessRule[] = [
  ['userSettings/$user', self, nobody],
  ['userSettings/$user/$field', self, allOf(self, isEditableSetting)],
  [`userSettings/$user/${fieldsWith({writer: 'device'}).join('|')}`, self, self],
  [`userSettings/$user/${fieldsWith({writer: 'deviceEntries'}).join('|')}/$group`, self, self],
  [
    `userSettings/$user/${fieldsWith({writer: 'userClears'}).join('|')}/$`,
    self,
    allOf(self, isDeletion),
  ],
  ['userSettings/$user/groupSettings/$group/notificationSettings', self, self],
  ['userSettings/$user/groupSettings/$group/onboardingRequired', self, allOf(self, isDeletion)],
  ['userProfiles/$user', anyone, nobody],
  // Users can't claim groups they don't belong to, or reveal that they belong to a private one.
  [
    'userProfiles/$user/groups/$group',
    anyone,
    allOf(
      self,
      anyOf(
        isDeletion,
        allOf(
          anyMember,
          isGroupPublic,
          valueMatches(value => value === true),
        ),
      ),
    ),
  ],
  ['auth/pendingEmailVerificationByUser/$user', self, nobody],
  ['userImpressions|userInteractions/$user', self, self],
  ['userImpressionsByCommunity|userInteractionsByCommunity/$user', self, self],
  ['userDevices|iosBadgeCounts/$user', self, self],
  ['inAppBadges/$user', self, nobody],
  ['notifications/inApp/$user', self, nobody],
  ['notifications/inApp/$user/$banner/timestampLastInteraction', self, allOf(self, bannerExists)],
  ['inbox/notifications/$user', self, nobody],
  ['networks/$', signedIn, nobody],
]
