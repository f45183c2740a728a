import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import type {CommunityMemberRecord, IcebreakerResponses} from '@/model/groups/communityRecords'
import {NormalizeForSearch, toWordStartQuery} from '@/translations/textHelpers'

type Searched = {
  answers: IcebreakerResponses | undefined
  name: string
  profile: UserProfileRecord | undefined
  /** Each word follows a blank. */
  words: string
}

/** Texts are made ready once: a letter then costs little, however many members there are. */
const searched = new WeakMap<CommunityMemberRecord, Searched>()

const makeReady = (
  member: CommunityMemberRecord,
  profile: UserProfileRecord | undefined,
  answers: IcebreakerResponses | undefined,
) => {
  const known = searched.get(member)
  if (known && known.profile === profile && known.answers === answers) return known
  const {aboutMe, fullName, interests} = member
  const texts = [
    fullName,
    aboutMe,
    interests,
    // Newer than the group's copy, where somebody's profile has been open.
    profile?.bio,
    profile?.goals,
    ...Object.values(answers ?? {}).map(({valueString}) => valueString),
  ]
  const name = NormalizeForSearch(fullName)
  const words = ` ${NormalizeForSearch(texts.filter(Boolean).join(' ')).replace(/\s+/g, ' ')}`
  const ready = {answers, name, profile, words}
  searched.set(member, ready)
  return ready
}

type SearchSources = {
  /** By user id. */
  answers: Record<string, IcebreakerResponses>
  profiles: Record<string, UserProfileRecord>
}

/**
 * Members with a word that begins as the search does, in their name or in what they tell about
 * themselves. Several words are looked for at the beginning of names. Nothing finds all but the hidden.
 */
export const searchMembers = (
  members: readonly CommunityMemberRecord[],
  search: string,
  {answers, profiles}: SearchSources,
) => {
  const wanted = NormalizeForSearch(search)
  const named = members.filter(({fullName, id}) => fullName && id)
  if (wanted === '') return named.filter(({hidden}) => !hidden)
  const wordStart = toWordStartQuery(wanted)
  return named.filter(member => {
    const userId = member.id ?? ''
    const {name, words} = makeReady(member, profiles[userId], answers[userId])
    return wanted.includes(' ') ? name.startsWith(wanted) : words.includes(wordStart)
  })
}
