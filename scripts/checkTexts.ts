import english from '../packages/components/src/translations/english.json' with {type: 'json'}
import japanese from '../packages/components/src/translations/japanese.json' with {type: 'json'}

type Catalogue = Record<string, Record<string, string | Record<string, string>>>

/** All texts by their full key, such as "shared:contentDeleted.video". */
const listTexts = (catalogue: Catalogue) =>
  new Map<string, string>(
    Object.entries(catalogue).flatMap(([namespace, texts]) =>
      Object.entries(texts).flatMap(([name, text]) =>
        typeof text === 'string'
          ? [[`${namespace}:${name}`, text] as const]
          : Object.entries(text).map(
              ([inner, innerText]) => [`${namespace}:${name}.${inner}`, innerText] as const,
            ),
      ),
    ),
  )

const withoutPluralForm = (key: string) => key.replace(/_(one|other)$/, '')

const findPlaceholders = (text: string) =>
  [...new Set(text.match(/{{.*?}}/g) ?? [])].toSorted().join(' ')

const findTags = (text: string) => (text.match(/<\w+>/g) ?? []).toSorted().join(' ')

const hasUnpairedTag = (text: string) => {
  let rest = text
  for (let before = ''; before !== rest;) {
    before = rest
    rest = rest.replace(/<(\w+)>[^<>]*<\/\1>/g, '')
  }
  return /[<>]/.test(rest)
}

const englishTexts = listTexts(english)
const japaneseTexts = listTexts(japanese)
const englishKeys = new Set([...englishTexts.keys()].map(withoutPluralForm))
const problems: string[] = []

for (const [key, text] of [...englishTexts, ...japaneseTexts]) {
  if (!text) problems.push(`${key} is empty`)
  if (hasUnpairedTag(text)) problems.push(`${key} has an unpaired tag: ${text}`)
}

for (const [key, text] of englishTexts) {
  const family = withoutPluralForm(key)
  if (key.endsWith('_one') && !englishTexts.has(`${family}_other`) && !englishTexts.has(family)) {
    problems.push(`${key} has no plural form`)
  }
  const translation = japaneseTexts.get(family)
  if (translation === undefined) continue
  if (findPlaceholders(text) !== findPlaceholders(translation)) {
    problems.push(`${key} has different placeholders in Japanese: ${translation}`)
  }
  if (findTags(text) !== findTags(translation)) {
    problems.push(`${key} has different tags in Japanese: ${translation}`)
  }
}

for (const key of englishKeys) {
  if (!japaneseTexts.has(key)) problems.push(`${key} is missing in Japanese`)
}

for (const key of japaneseTexts.keys()) {
  if (!englishKeys.has(key)) problems.push(`${key} only exists in Japanese`)
}

for (const problem of problems) console.error(problem)
if (problems.length > 0) process.exitCode = 1
else
  console.log(
    `${englishTexts.size} English and ${japaneseTexts.size} Japanese texts are consistent`,
  )
