import {anyone, both, clearing, nobody, self, signedIn, type AccessRule, type Who} from './who.ts'

/** A banner that is gone doesn't come back as a bare time. */
const ofStoredBanner: Who = ({ids, user, world}) =>
  world.database.read(`notifications/inApp/${user}/${ids.banner}`) !== null

export const accountAccess: readonly AccessRule[] = [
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
  ['notifications/inApp/$user', self, nobody],
  ['notifications/inApp/$user/$banner/timestampLastInteraction', self, both(self, ofStoredBanner)],
  ['inbox/notifications/$user', self, nobody],
  ['networks/$', signedIn, nobody],
]
