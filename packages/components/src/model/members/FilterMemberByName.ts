import {NormalizeForSearch, toSearchableWords, toWordStartQuery} from '@/translations/textHelpers'

/**
 * Whether a name matches a search. A single word matches the start of any part of the name; several
 * words match only the start of the full name.
 */
export const FilterMemberByName = (fullName: string, query: string) => {
  const name = NormalizeForSearch(fullName)
  const normalizedQuery = NormalizeForSearch(query)
  return normalizedQuery.includes(' ')
    ? name.startsWith(normalizedQuery)
    : toSearchableWords(name).includes(toWordStartQuery(normalizedQuery))
}
