import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {sortByCharacters} from '@/translations/nameOrder'

/** Splits the user's groups by whether they are shown on the public profile. */
export const splitGroups = (
  communityIds: readonly string[],
  profiles: Readonly<Record<string, CommunityProfileRecord | undefined>>,
  shownGroups: Readonly<Record<string, unknown>>,
) => {
  const loaded = communityIds.flatMap(id => {
    const profile = profiles[id]
    return profile ? [{...profile, communityId: id}] : []
  })
  const groups = sortByCharacters(loaded, ({communityName}) => communityName?.trim())
  return {
    hidden: groups.filter(({communityId}) => !shownGroups[communityId]),
    shown: groups.filter(({communityId}) => shownGroups[communityId]),
  }
}
