import {NormalizeForSearch} from '@/translations/textHelpers'

/** What the search knows of one public group. */
export type CommunitySearchIndexEntry = {
  communityName?: string
  description?: string
  heroImageUrl?: string
  iconUrl?: string
  locationName?: string
  marketplaceName?: string
  memberCount?: number
}

export type GroupSearchResult = {
  communityId: string
  communityName: string
  description: string
  heroImageUrl: string
  iconUrl: string
  locationName: string
}

/** Names are normalised once, so that a letter costs no more than a look at each of them. */
export type GroupSearchIndex = readonly {result: GroupSearchResult; searchName: string}[]

/** The largest groups come first. */
export const buildSearchIndex = (
  entries: Readonly<Record<string, CommunitySearchIndexEntry>>,
): GroupSearchIndex =>
  Object.entries(entries)
    .filter(([, {communityName}]) => communityName)
    .toSorted(([, left], [, right]) => (right.memberCount ?? 0) - (left.memberCount ?? 0))
    .map(([communityId, entry]) => ({
      result: {
        communityId,
        communityName: entry.communityName ?? '',
        description: entry.description ?? '',
        heroImageUrl: entry.heroImageUrl ?? '',
        iconUrl: entry.iconUrl ?? '',
        locationName: entry.marketplaceName || (entry.locationName ?? ''),
      },
      searchName: NormalizeForSearch(entry.communityName),
    }))

export const searchIndex = (index: GroupSearchIndex, text: string) => {
  const searched = NormalizeForSearch(text)
  return index.filter(({searchName}) => searchName.includes(searched)).map(({result}) => result)
}
