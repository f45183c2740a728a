import {sortByCharacters, sortByName} from './nameOrder'
import {startTranslations} from './startTranslations'
import {TranslationEngine} from './TranslationEngine'

beforeAll(() => startTranslations())

it.each([
  ['en', 'accents and capitals', ['zoe', 'Émile', 'eva', 'Ed'], ['Ed', 'Émile', 'eva', 'zoe']],
  ['en', 'foreign letters', ['Zoe', 'Øyvind', 'Otto'], ['Otto', 'Øyvind', 'Zoe']],
  ['en', 'numbers and signs', ['Al', '10 km', '(Al)', 'Al 2'], ['(Al)', '10 km', 'Al', 'Al 2']],
  ['en', 'wide letters and kana', ['りん', 'カメ', 'Ｂｅ', 'Cy'], ['Ｂｅ', 'Cy', 'カメ', 'りん']],
  ['en', 'a missing name', ['Al', undefined], [undefined, 'Al']],
  ['ja', 'kanji as Japanese readers know them', ['伊藤', '愛知', 'Zoe'], ['Zoe', '愛知', '伊藤']],
])('sorts in %s %s: %j', async (language, _, names, expected) => {
  await TranslationEngine.changeLanguage(language)
  expect(sortByName(names, name => name)).toEqual(expected)
})

it('sorts by character codes with accented letters last, ignoring case', () =>
  expect(sortByCharacters(['Zoe', 'émile', 'eva', undefined, 'Ed'], name => name)).toEqual([
    undefined,
    'Ed',
    'eva',
    'Zoe',
    'émile',
  ]))
