import {matchesWordStart, NormalizeForSearch, toSearchableWords} from '@/translations/textHelpers'

/**
 * Whether a name matches a search. A single word matches the start of any part of the name; several
 * words match only the start of the full name.
 */
export const FilterMemberByName = (fullName: string, query: string) =>
  matchesWordStart(toSearchableWords(NormalizeForSearch(fullName)), NormalizeForSearch(query))
