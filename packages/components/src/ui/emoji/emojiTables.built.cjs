/** All emoji with their words. The app brings only what comes out here, not the library's own lists. */

/** Older phones draw an empty box for what came later. */
const NEWEST = 14

/** Some are listed with a mark that asks for colours, though they have them anyway: phones omit it. */
const withoutNeedlessMarks = emoji => emoji.replace(/(\p{Emoji_Presentation})\uFE0F/gu, '$1')

const tableOf = list => {
  const shown = list.filter(({version}) => version <= NEWEST)
  return {
    emoji: shown.map(({emoji}) => withoutNeedlessMarks(emoji)).join(' '),
    groups: shown.map(({group}) => group).join(''),
    words: shown.map(({annotation, tags = []}) => [annotation, ...tags].join('\t')).join('\n'),
  }
}

module.exports = {
  english: tableOf(require('emoji-picker-element-data/en/emojibase/data.json')),
  japanese: tableOf(require('emoji-picker-element-data/ja/emojibase/data.json')),
}
