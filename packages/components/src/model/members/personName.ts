const longestName = 100

/**
 * Characters that names may contain besides letters. Excludes those that could form Markdown or
 * links.
 */
const otherCharacters = `\\p{M}\\p{Nl}\\p{Zs}\\u200c\\u200d'’‘ʼ´\`"“”.,&()（）・･·=＝゠‐‑–-`
/** A last name is the rest of the full name, and may start like "(Bob) Smith" or "& Tom Berg". */
const personName = new RegExp(`^[${otherCharacters}]*\\p{L}[\\p{L}${otherCharacters}]*$`, 'u')
const invalidCharacters = new RegExp(`[^\\p{L}${otherCharacters}]+`, 'gu')
/** Invisible Hangul fillers, which Unicode classifies as letters. */
const fillers = /[\u115f\u1160\u3164\uffa0]/
/** Mathematical letters such as 𝓜 look like names, but search doesn't find them. */
const mathematicalLetters = /[\u{10000}-\u{1ffff}]/u
const webAddress = /\p{L}{2}\.\p{Ll}{2}/u

/** Whether a user's name is valid. The app and the back end use the same check. */
export const IsValidName = (name: string) =>
  name.length <= longestName &&
  personName.test(name.trim()) &&
  !fillers.test(name) &&
  !mathematicalLetters.test(name) &&
  !webAddress.test(name)

/** Extracts a valid name from one that another service provides; '' if there is none. */
export const toPersonName = (text: string) => {
  const name = text
    .replace(/[\u{1d400}-\u{1d7ff}]/gu, letter => letter.normalize('NFKC'))
    .replace(invalidCharacters, ' ')
    .replace(/\p{Zs}+/gu, ' ')
    .trim()
  return IsValidName(name) ? name : ''
}
