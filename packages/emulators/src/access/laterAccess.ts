import {both, clearing, either, leader, member, nobody, self, type AccessRule} from './who.ts'

/** What a session follows from its start or with each group, before its own area is built. */
export const laterAccess: readonly AccessRule[] = [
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
