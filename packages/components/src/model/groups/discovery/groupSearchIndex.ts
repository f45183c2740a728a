import {NormalizeForSearch, toSearchableWords} from '@/translations/textHelpers'

/** A public group in the search index. */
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

/** Names are normalized in advance, so that each keystroke only compares strings. */
export type GroupSearchIndex = readonly {result: GroupSearchResult; searchName: string}[]

/** With or without its hyphen, "Saint-Joseph" finds the same groups. */
const toSearchKey = (text = '') => toSearchableWords(NormalizeForSearch(text)).trim()

/** Sorted by size, largest first. */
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
      searchName: toSearchKey(entry.communityName),
    }))

export const searchIndex = (index: GroupSearchIndex, text: string) => {
  const searched = toSearchKey(text)
  return index.filter(({searchName}) => searchName.includes(searched)).map(({result}) => result)
}
