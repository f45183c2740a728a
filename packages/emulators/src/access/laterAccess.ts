import {leader, member, nobody, self, type AccessRule} from './who.ts'

/** What a session follows from its start or with each group, before its own area is built. */
export const laterAccess: readonly AccessRule[] = [
  ['eSignDocuments/byCommunity/$group', member, leader],
  ['eSignatureSummaries/byUser/$user', self, nobody],
]
