import LinkifyIt from 'linkify-it'
import {japaneseCharacters} from './japanese'

type TextPiece = {
  /** The address that the piece leads to; plain text has none. */
  link?: string
  text: string
}

const japaneseCharacter = new RegExp(`[${japaneseCharacters}]`, 'g')

let finder: LinkifyIt | undefined

/** Building the finder takes a moment, and most texts have nothing that could be a link. */
const findLinks = (text: string) => {
  if (!/[.:]/.test(text)) return null
  finder ??= new LinkifyIt()
  // In Japanese a sentence goes on right behind an address; blanks of the same length end it there.
  return finder.match(text.replace(japaneseCharacter, ' '))
}

export const splitLinks = (text: string): TextPiece[] => {
  const pieces: TextPiece[] = []
  let end = 0
  for (const {index, lastIndex, url} of findLinks(text) ?? []) {
    if (index > end) pieces.push({text: text.slice(end, index)})
    pieces.push({link: url, text: text.slice(index, lastIndex)})
    end = lastIndex
  }
  if (end < text.length) pieces.push({text: text.slice(end)})
  return pieces
}
