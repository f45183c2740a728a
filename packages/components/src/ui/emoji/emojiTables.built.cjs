/**
 * All emoji with their names and keywords. Runs at build time, so the bundle contains the result instead of
 * the library's data.
 */

/** Newest supported emoji version: older devices show an empty box for later ones. */
const MAX_VERSION = 14

/**
 * Removes the variation selector for colour from emoji that are always coloured. Emoji keyboards omit it too.
 */
const removeUnneededSelectors = emoji => emoji.replace(/(\p{Emoji_Presentation})\uFE0F/gu, '$1')

const tableOf = list => {
  const shown = list.filter(({version}) => version <= MAX_VERSION)
  return {
    emoji: shown.map(({emoji}) => removeUnneededSelectors(emoji)).join(' '),
    groups: shown.map(({group}) => group).join(''),
    words: shown.map(({annotation, tags = []}) => [annotation, ...tags].join('\t')).join('\n'),
  }
}

module.exports = {
  english: tableOf(require('emoji-picker-element-data/en/emojibase/data.json')),
  japanese: tableOf(require('emoji-picker-element-data/ja/emojibase/data.json')),
}
