import {LinkifyIt} from 'linkify-it'
import {japaneseCharacters} from './japanese'

type TextPiece = {
  /** The address that the piece leads to; plain text has none. */
  link?: string
  text: string
}

const japaneseCharacter = new RegExp(`[${japaneseCharacters}]`, 'g')

/** In Japanese a sentence goes on right behind an address; blanks of the same length end it there. */
const endAtJapanese = (text: string) => text.replace(japaneseCharacter, ' ')

export class LinkFinder extends LinkifyIt {
  constructor() {
    super({fuzzyLink: true})
  }

  override match(text: string) {
    return super.match(endAtJapanese(text))
  }

  override matchAtStart(text: string) {
    return super.matchAtStart(endAtJapanese(text))
  }

  override test(text: string) {
    return super.test(endAtJapanese(text))
  }
}

let finder: LinkFinder | undefined

/** Every address has one of these in it; the end of a sentence and a time of day have not. */
const signOfLink = /\.\p{L}|:[/\p{L}]/u

/** Building the finder takes a moment, and most texts have nothing that could be a link. */
const findLinks = (text: string) => {
  if (!signOfLink.test(text)) return null
  finder ??= new LinkFinder()
  return finder.match(text)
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
