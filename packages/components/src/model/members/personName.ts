const longestName = 100

/** Between letters people write blanks and these; nothing that could be a mark or a link. */
const others = `\\p{M}\\p{Nl}\\p{Zs}\\u200c\\u200d'’‘ʼ"“”.,&()（）・･·=＝゠‐‑–-`
const personName = new RegExp(`^['’‘ʼ]?\\p{L}[\\p{L}${others}]*$`, 'u')
const foreign = new RegExp(`[^\\p{L}${others}]+`, 'gu')
/** Letters without a shape: Korean keyboards fill syllables with them. */
const fillers = /[\u115f\u1160\u3164\uffa0]/
/** Letters as mathematicians draw them: they look like a name that no search finds. */
const ornaments = /[\u{10000}-\u{1ffff}]/u
const webAddress = /\p{L}{2}\.\p{Ll}{2}/u

/** What a person may be called, here and in the back end alike. */
export const IsValidName = (name: string) =>
  name.length <= longestName &&
  personName.test(name.trim()) &&
  !fillers.test(name) &&
  !ornaments.test(name) &&
  !webAddress.test(name)

/** What is a name of a text that another service gives for one. */
export const toPersonName = (text: string) => {
  const name = text
    .replace(/[\u{1d400}-\u{1d7ff}]/gu, letter => letter.normalize('NFKC'))
    .replace(foreign, ' ')
    .replace(/\p{Zs}+/gu, ' ')
    .trim()
  return IsValidName(name) ? name : ''
}
