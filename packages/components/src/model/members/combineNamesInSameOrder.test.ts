import {startTranslations} from '@/translations/startTranslations'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {combineNamesInSameOrder} from './combineNamesInSameOrder'

beforeAll(startTranslations)

const noName = {firstName: '최민호', fullName: '최민호', lastName: ''}
const swapped = {firstName: '박', fullName: '박 지훈', lastName: '지훈'}
const givenFirst = {firstName: '민호', fullName: '민호 최', lastName: '최'}
const familyFirst = {firstName: '健', fullName: '佐藤 健', lastName: '佐藤'}
const latin = {firstName: 'Ken', fullName: 'Ken Sato', lastName: 'Sato'}

it.each([
  ['en', noName, ['민호', '최'], '최 민호'],
  ['en', noName, ['최', '민호'], '최 민호'],
  ['en', swapped, ['지훈', '박'], '박 지훈'],
  ['en', givenFirst, ['최', '민호'], '최 민호'],
  ['en', {firstName: '山田太郎', fullName: '山田太郎'}, ['太郎', '山田'], '山田 太郎'],
  ['en', {firstName: 'さくら', fullName: 'さくら'}, ['さくら', '山田'], '山田 さくら'],
  ['en', {firstName: 'Lee', fullName: 'Lee Ada', lastName: 'Ada'}, ['Ada', 'Lee'], 'Ada Lee'],
  ['en', familyFirst, ['健太', '佐藤'], '佐藤 健太'],
  ['en', familyFirst, ['Ken', 'Sato'], 'Ken Sato'],
  ['en', latin, ['健', '佐藤'], '佐藤 健'],
  ['ja', latin, ['健', '佐藤'], '佐藤 健'],
  ['ja', {firstName: '佐藤', fullName: '佐藤'}, ['佐藤', '健'], '佐藤 健'],
] as const)(
  'with the language %s, %j becomes %j: %s',
  async (language, stored, names, fullName) => {
    await TranslationEngine.changeLanguage(language)
    expect(combineNamesInSameOrder(stored, names[0], names[1])).toBe(fullName)
  },
)
