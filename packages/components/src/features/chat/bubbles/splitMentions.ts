import type {MessageMentions} from '@/model/chat/chatRecords'

/** A part of a text; one with an id names that person. */
export type TextPart = {text: string; userId?: string}

/** Sets the names of mentioned people apart from the rest. */
export const splitMentions = (text: string, mentions?: MessageMentions | null): TextPart[] => {
  // A longer name goes first: "@Ann" must not take "@Ann Lee" apart.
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
