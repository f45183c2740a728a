import {TranslationEngine} from '@/translations/TranslationEngine'
import {startTranslations} from '@/translations/startTranslations'
import {createDateFormat, formatFullDay} from './dateFormats'

it('uses the language and time zone of each call', async () => {
  startTranslations()
  const formatDay = createDateFormat({day: 'numeric'})
  const time = Date.UTC(2026, 11, 30, 20)
  const format = () => [
    formatFullDay('2026-12-30'),
    formatDay(time, 'America/New_York'),
    formatDay(time, 'Asia/Tokyo'),
  ]
  await TranslationEngine.changeLanguage('en-US')
  expect(format()).toEqual(['Wednesday, December 30, 2026', '30', '31'])
  await TranslationEngine.changeLanguage('ja-JP')
  expect(format()).toEqual(['2026年12月30日水曜日', '30日', '31日'])
})
