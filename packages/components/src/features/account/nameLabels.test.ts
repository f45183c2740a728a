import {startTranslations} from '@/translations/startTranslations'
import {t} from '@/translations/translate'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {nameLabelsFor} from './nameLabels'

beforeAll(() => startTranslations())

it.each([
  ['ja', {firstName: '森田', fullName: '森田 健二', lastName: '健二'}, '姓'],
  ['ja', {firstName: '健二', fullName: '森田 健二', lastName: '森田'}, '名'],
  ['ja', {firstName: 'Kenji', fullName: 'Kenji Morita', lastName: 'Morita'}, '名'],
  ['ja', {}, '姓'],
  ['en', {firstName: '健二', fullName: '森田 健二', lastName: '森田'}, 'First Name'],
])('in %s, the first field of %j is called %s', async (language, person, label) => {
  await TranslationEngine.changeLanguage(language)
  expect(t(nameLabelsFor(person).firstName)).toBe(label)
})
