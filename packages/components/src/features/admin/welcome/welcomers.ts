import type {CommunityMembers} from '@/model/groups/communityRecords'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'

/** Finds leaders, representatives and members with a title by a part of their name. */
export const findWelcomers = (members: CommunityMembers, searchText: string) => {
  const query = NormalizeForSearch(searchText)
  return Object.entries(members)
    .filter(
      ([, {ambassadorStatus, fullName, isLead, title}]) =>
        (ambassadorStatus || isLead || title) && matchesSearch(fullName, query),
    )
    .map(([userId]) => userId)
}
