const modifiers = {
  brown: '\u{1F3FE}',
  creamWhite: '\u{1F3FC}',
  darkBrown: '\u{1F3FF}',
  lightBrown: '\u{1F3FD}',
  none: '',
  white: '\u{1F3FB}',
}

export type ReactionTone = keyof typeof modifiers

export const AllReactionTones: readonly ReactionTone[] = [
  'brown',
  'creamWhite',
  'darkBrown',
  'lightBrown',
  'none',
  'white',
]

const JOINER = '\u200D'
const EMOJI_STYLE = '\uFE0F'
const anyModifier = /[\u{1F3FB}-\u{1F3FF}]/gu

const join = (...parts: string[]) => parts.join(JOINER)

const hands =
  '👋 🤚 🖐️ ✋ 🖖 🫱 🫲 🫳 🫴 🫷 🫸 👌 🤌 🤏 ✌️ 🤞 🫰 🤟 🤘 🤙 👈 👉 👆 🖕 👇 ☝️ 🫵 👍 👎 ✊ 👊 🤛 🤜 👏 🙌 🫶 👐 🤲 🤝 🙏 ✍️ 💅 🤳 💪 🦵 🦶 👂 🦻 👃'.split(
    ' ',
  )

/** Emoji that also have a male and a female variant. */
const peopleOfThreeKinds =
  '👱 🧔 🙍 🙎 🙅 🙆 💁 🙋 🧏 🙇 🤦 🤷 👮 🕵️ 💂 👷 👳 🤵 👰 🦸 🦹 🧙 🧚 🧛 🧜 🧝 💆 💇 🚶 🧍 🧎 🏃 🧖 🧗 🏄 🚣 🏊 ⛹️ 🏋️ 🚴 🚵 🤸 🤽 🤾 🤹 🧘 🏌️'.split(
    ' ',
  )

const otherPeople =
  '👶 🧒 👦 👧 🧑 👨 👩 🧓 👴 👵 🥷 🫅 🤴 👸 👲 🧕 🤰 🫃 🫄 🤱 👼 🎅 🤶 💃 🕺 🕴️ 🏇 🏂 🛀 🛌 👭 👫 👬 💏 💑'.split(
    ' ',
  )

const adults = ['🧑', '👨', '👩']
const hair = ['🦰', '🦱', '🦳', '🦲']
const work = '⚕️ 🎓 🏫 ⚖️ 🌾 🍳 🔧 🏭 💼 🔬 💻 🎤 🎨 ✈️ 🚀 🚒 🍼'.split(' ')
const aids = ['🦯', '🦼', '🦽']
const walkers = ['🚶', '🧎', '🏃']

const asManAndWoman = (person: string) => [join(person, '♂️'), join(person, '♀️')]
const adultsWith = (things: string[]) =>
  things.flatMap(thing => adults.map(adult => join(adult, thing)))

const movers = [...walkers, ...walkers.flatMap(asManAndWoman), ...adultsWith(aids)]

const couples = [
  join('🧑', '🤝', '🧑'),
  ...['❤️', join('❤️', '💋')].flatMap(love => [
    join('👩', love, '👨'),
    join('👨', love, '👨'),
    join('👩', love, '👩'),
  ]),
]

/** Emoji that support skin tones, without a tone. */
export const ToneWhitelist: ReadonlySet<string> = new Set([
  ...hands,
  ...otherPeople,
  ...peopleOfThreeKinds,
  ...peopleOfThreeKinds.flatMap(asManAndWoman),
  ...adultsWith([...hair, ...work, ...aids]),
  join('🧑', '🎄'),
  ...movers.map(mover => join(mover, '➡️')),
  ...couples,
])

/** Characters after which a skin tone modifier can be inserted. */
const tonedCharacters = new Set(
  [...hands, ...otherPeople, ...peopleOfThreeKinds].map(symbol => symbol.codePointAt(0)),
)

const takesTone = (character: string) => tonedCharacters.has(character.codePointAt(0))

export const applySymbolSkinTone = ({symbol, tone}: {symbol: string; tone: ReactionTone}) => {
  const bare = symbol.replace(anyModifier, '')
  if (!ToneWhitelist.has(bare)) return symbol
  const modifier = modifiers[tone]
  if (modifier === undefined) throw new Error(`Unexpected \`skinTone\` name: ${tone}`)
  const characters = [...bare]
  // People holding hands would need a tone for each person.
  if (tone === 'none' || characters.filter(takesTone).length > 2) return bare
  return characters
    .filter(character => character !== EMOJI_STYLE)
    .map(character => (takesTone(character) ? character + modifier : character))
    .join('')
}

export const resolveTonelessSymbol = (symbol: string) => applySymbolSkinTone({symbol, tone: 'none'})

export const resolveSymbolTone = (symbol: string): ReactionTone => {
  if (resolveTonelessSymbol(symbol) === symbol) return 'none'
  return AllReactionTones.find(tone => applySymbolSkinTone({symbol, tone}) === symbol) ?? 'none'
}
