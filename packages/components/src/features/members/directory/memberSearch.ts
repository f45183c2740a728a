import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import type {CommunityMemberRecord, IcebreakerResponses} from '@/model/groups/communityRecords'
import {matchesWordStart, NormalizeForSearch, toSearchableWords} from '@/translations/textHelpers'

type SearchableMember = {
  answers: IcebreakerResponses | undefined
  profile: UserProfileRecord | undefined
  words: string
}

/** Caches each member's normalized texts, so that a keystroke stays fast in large groups. */
const searchableMembers = new WeakMap<CommunityMemberRecord, SearchableMember>()

const getSearchable = (
  member: CommunityMemberRecord,
  profile: UserProfileRecord | undefined,
  answers: IcebreakerResponses | undefined,
) => {
  const cached = searchableMembers.get(member)
  if (cached && cached.profile === profile && cached.answers === answers) return cached
  const {aboutMe, fullName, interests} = member
  const texts = [
    fullName,
    aboutMe,
    interests,
    // Newer than the group's copy if the user's profile has been loaded.
    profile?.bio,
    profile?.goals,
    ...Object.values(answers ?? {}).map(({valueString}) => valueString),
  ]
  const words = toSearchableWords(NormalizeForSearch(texts.filter(Boolean).join(' | ')))
  const searchable = {answers, profile, words}
  searchableMembers.set(member, searchable)
  return searchable
}

type SearchSources = {
  /** Both by user id. */
  answers: Record<string, IcebreakerResponses>
  profiles: Record<string, UserProfileRecord>
}

/**
 * Members with a word that begins with the search text, in their name, profile or answers. A search
 * of several words matches only the beginning of names. An empty search returns everybody except
 * hidden members.
 */
export const searchMembers = (
  members: readonly CommunityMemberRecord[],
  search: string,
  {answers, profiles}: SearchSources,
) => {
  const normalizedSearch = NormalizeForSearch(search)
  const named = members.filter(({fullName, id}) => fullName && id)
  if (normalizedSearch === '') return named.filter(({hidden}) => !hidden)
  return named.filter(member => {
    const userId = member.id ?? ''
    const {words} = getSearchable(member, profiles[userId], answers[userId])
    return matchesWordStart(words, normalizedSearch)
  })
}
