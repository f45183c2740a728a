import {LinkifyIt} from 'linkify-it'
import {japaneseCharacters} from './japanese'

type TextPiece = {
  /** The URL to open; undefined for plain text. */
  link?: string
  text: string
}

const emojiAndSigns = '\\u200b-\\u200f\\u20e3\\u2190-\\u2bff\\ufe0f\\ud800-\\udfff'
const letters = '\u3005-\u3007\u3040-\u30ff\u3400-\u9fff\uf900-\ufaff'
/**
 * Japanese that fills a part of a URL, such as ".../wiki/東京駅" or ".../place/東京駅/@35.6". At the end of the
 * URL, hiragana belongs to the sentence.
 */
const partOfUrl = `(?<=://\\S+[/?&#=])(?:[${letters}]+(?=[/?&#=])|[々〇\u30a0-\u30ff\u3400-\u9fff\uf900-\ufaff]+(?=\\s|$))`
/**
 * Japanese within the name of a file, such as ".../2027年度_会報.pdf". Hiragana after a Latin letter continues the
 * sentence, as in ".../listから申込書.pdfを".
 */
const partOfFileName = `(?:(?<=[/_().~-])(?!から|より)|(?<=[a-zA-Z0-9])(?![\u3041-\u309f]))[${letters}]+(?=[${letters}\\w().~-]*\\.(?:csv|docx?|html?|jpe?g|pdf|png|pptx?|xlsx?|zip)(?!\\w))(?<=://[^\\s/]+/\\S+)`
const separator = new RegExp(
  `(${partOfUrl}|${partOfFileName})|[${japaneseCharacters}${emojiAndSigns}]`,
  'gi',
)

/**
 * Japanese text, emoji, arrows and bullets can stand next to a URL without a space. Replacing them by spaces
 * separates the URL and keeps the positions.
 */
const replaceSeparators = (text: string) =>
  text.replace(separator, (_, kept: string | undefined) => kept ?? ' ')

export class LinkFinder extends LinkifyIt {
  constructor() {
    super({fuzzyLink: true})
  }

  override match(text: string) {
    return super.match(replaceSeparators(text))
  }

  override matchAtStart(text: string) {
    return super.matchAtStart(replaceSeparators(text))
  }

  override test(text: string) {
    return super.test(replaceSeparators(text))
  }
}

let finder: LinkFinder | undefined

/** Every link contains a match, while most ends of sentences and times don't. */
const possibleLink = /\.\p{L}|:[/\p{L}]/u

/** Creating the finder is slow, and most texts contain no link. */
const findLinks = (text: string) => {
  if (!possibleLink.test(text)) return null
  finder ??= new LinkFinder()
  return finder.match(text)
}

/** If the text is the beginning of `fullText`, its last URL may be cut off, but still links to the full one. */
export const splitLinks = (text: string, fullText = text): TextPiece[] => {
  const pieces: TextPiece[] = []
  const links = findLinks(text) ?? []
  const fullLinks = fullText === text || links.length === 0 ? links : findLinks(fullText)
  let end = 0
  for (const {index, lastIndex} of links) {
    const link = fullLinks?.find(fullLink => fullLink.index === index)?.url
    if (index > end) pieces.push({text: text.slice(end, index)})
    pieces.push({link, text: text.slice(index, lastIndex)})
    end = lastIndex
  }
  if (end < text.length) pieces.push({text: text.slice(end)})
  return pieces
}
