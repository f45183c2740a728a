import {fieldsWith} from '../../../components/src/model/auth/settings/userFields.ts'
import {readGroup} from '../records/groups.ts'
import {isOwnField} from '../records/people.ts'
import {
  anyone,
  anyMember,
  both,
  clearing,
  either,
  nobody,
  self,
  signedIn,
  written,
  type AccessRule,
  type Condition,
} from './conditions.ts'

/** A banner that is gone doesn't come back as a bare time. */
const ofStoredBanner: Condition = ({ids, user, world}) =>
  world.database.read(`notifications/inApp/${user}/${ids.banner}`) !== null

const ofPublicGroup: Condition = ({group, world}) => !readGroup(world.database, group)?.isPrivate

const ofOwnField: Condition = ({ids: {field = ''}, user, value, world}) =>
  isOwnField(field, value, world.database.read(`userSettings/${user}/${field}`))

export const accountAccess: readonly AccessRule[] = [
  ['userSettings/$user', self, nobody],
  ['userSettings/$user/$field', self, both(self, ofOwnField)],
  [`userSettings/$user/${fieldsWith({writer: 'device'}).join('|')}`, self, self],
  [`userSettings/$user/${fieldsWith({writer: 'deviceEntries'}).join('|')}/$group`, self, self],
  [
    `userSettings/$user/${fieldsWith({writer: 'userClears'}).join('|')}/$`,
    self,
    both(self, clearing),
  ],
  ['userSettings/$user/groupSettings/$group/notificationSettings', self, self],
  ['userSettings/$user/groupSettings/$group/onboardingRequired', self, both(self, clearing)],
  ['userProfiles/$user', anyone, nobody],
  // Nobody claims a group that they don't belong to, nor gives away a private one.
  [
    'userProfiles/$user/groups/$group',
    anyone,
    both(
      self,
      either(
        clearing,
        both(
          anyMember,
          ofPublicGroup,
          written(value => value === true),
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
  ['notifications/inApp/$user/$banner/timestampLastInteraction', self, both(self, ofStoredBanner)],
  ['inbox/notifications/$user', self, nobody],
  ['networks/$', signedIn, nobody],
]
