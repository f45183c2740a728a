import type {CommunityMembers} from '@/model/groups/communityRecords'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'

/** Those whom newcomers may know the group by, found by a part of their name. */
export const findWelcomers = (members: CommunityMembers, searchText: string) => {
  const wanted = NormalizeForSearch(searchText)
  return Object.entries(members)
    .filter(
      ([, {ambassadorStatus, fullName, isLead, title}]) =>
        (ambassadorStatus || isLead || title) && matchesSearch(fullName, wanted),
    )
    .map(([userId]) => userId)
}
