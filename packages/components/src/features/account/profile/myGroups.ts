import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {sortByCharacters} from '@/translations/nameOrder'

/** A person's groups, those first that everybody sees on their profile. */
export const splitGroups = (
  communityIds: readonly string[],
  profiles: Readonly<Record<string, CommunityProfileRecord | undefined>>,
  shownGroups: Readonly<Record<string, unknown>>,
) => {
  const known = communityIds.flatMap(id => {
    const profile = profiles[id]
    return profile ? [{...profile, communityId: id}] : []
  })
  const groups = sortByCharacters(known, ({communityName}) => communityName?.trim())
  return {
    hidden: groups.filter(({communityId}) => !shownGroups[communityId]),
    shown: groups.filter(({communityId}) => shownGroups[communityId]),
  }
}
