export type NamedPerson = {firstName?: string; fullName?: string; lastName?: string}

const ignoredWords = new Set(['', 'a', 'dr', 'dr.', 'of', 'the'])

export const ResolveFirstAndLastName = (fullName?: string | null): [string, string] => {
  const [firstName = '', ...lastNames] = (fullName ?? '')
    // Japanese keyboards enter full-width spaces.
    .split(/[ \u3000]/)
    .map(part => part.trim())
    .filter(part => !ignoredWords.has(part.toLowerCase()))
  return [firstName, lastNames.join(' ')]
}

export const ResolveFirstAndLastNameFromUser = ({
  firstName = '',
  fullName = '',
  lastName = '',
}: NamedPerson): [string, string] =>
  firstName ? [firstName, lastName] : ResolveFirstAndLastName(fullName)

const isKoreanFullName = (name: string) => /^[\uac00-\ud7a3]+ [\uac00-\ud7a3]+$/.test(name)

/** Korean names are kept in full: they start with the family name, which many people share. */
export const ResolveFirstName = (user?: NamedPerson | null) => {
  const {firstName, fullName = ''} = user ?? {}
  return isKoreanFullName(fullName) ? fullName : firstName || ResolveFirstAndLastName(fullName)[0]
}

export const CombineFirstAndLastName = (firstName?: string, lastName?: string) =>
  [firstName, lastName].filter(Boolean).join(' ')

type NamedThread = {
  memberCount?: number
  /** The user who sees the name; their own name is left out. */
  recipientUserId?: string
  threadMembers?: Record<string, {fullName?: string}> | null
  threadMetadata?: {name?: string} | null
  threadNameOverride?: string
  threadType?: string
}

const maxNames = 5

const nameGroupChat = ({memberCount = 2, recipientUserId, threadMembers}: NamedThread) => {
  const names = Object.entries(threadMembers ?? {})
    .filter(([userId, member]) => userId !== recipientUserId && member.fullName)
    .slice(0, maxNames)
    .map(([, member]) => ResolveFirstAndLastName(member.fullName)[0])
  if (!names.length) return 'Group chat'
  return [...names, ...(memberCount - 1 > maxNames ? ['...'] : [])].join(', ')
}

/** The name of a chat as shown to one of its members. @public */
export const ResolveThreadNameForUser = (thread: NamedThread) => {
  if (thread.threadType === 'support') return 'Zorvi Support'
  if (thread.threadNameOverride) return thread.threadNameOverride
  if (thread.threadType === 'chatGroup') return nameGroupChat(thread)
  if (thread.threadType === 'chatDirect') return 'Direct message'
  return thread.threadMetadata?.name || 'Community topic'
}
