import type {CommunityProfileRecord} from '../../../model/groups/profile/communityProfileRecord'

const sortKey = ({communityName = ''}: CommunityProfileRecord) =>
  communityName.trim().toLocaleLowerCase()

const byName = (one: CommunityProfileRecord, other: CommunityProfileRecord) =>
  Number(sortKey(one) > sortKey(other)) - Number(sortKey(one) < sortKey(other))

/** A person's groups, those first that everybody sees on their profile. */
export const splitGroups = (
  communityIds: readonly string[],
  profiles: Readonly<Record<string, CommunityProfileRecord | undefined>>,
  shownGroups: Readonly<Record<string, unknown>>,
) => {
  const groups = communityIds.flatMap(id => {
    const profile = profiles[id]
    return profile ? [{...profile, communityId: id}] : []
  })
  return {
    hidden: groups.filter(({communityId}) => !shownGroups[communityId]).toSorted(byName),
    shown: groups.filter(({communityId}) => shownGroups[communityId]).toSorted(byName),
  }
}
