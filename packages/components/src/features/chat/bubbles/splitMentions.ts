import type {MessageMentions} from '@/model/chat/chatRecords'

/** A part of a text; a mention has a `userId`. */
export type TextPart = {text: string; userId?: string}

/** Splits a text into mentions and plain parts. */
export const splitMentions = (text: string, mentions?: MessageMentions | null): TextPart[] => {
  // Longer names first, so that "@Ann" doesn't split "@Ann Lee".
  const people = Object.entries(mentions ?? {})
    .filter(([, {fullName}]) => fullName)
    .sort(([, one], [, other]) => other.fullName.length - one.fullName.length)
  let parts: TextPart[] = [{text}]
  for (const [userId, {fullName}] of people) {
    const name = `@${fullName}`
    parts = parts.flatMap(part => {
      if (part.userId) return part
      return part.text
        .split(name)
        .flatMap((plain, index) => [...(index > 0 ? [{text: name, userId}] : []), {text: plain}])
        .filter(piece => piece.text !== '')
    })
  }
  return parts
}
