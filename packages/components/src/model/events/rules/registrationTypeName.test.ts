import english from '@/translations/english.json'
import japanese from '@/translations/japanese.json'
import {startTranslations} from '@/translations/startTranslations'
import {defaultTypeNames, registrationTypeName} from './registrationTypeName'

beforeAll(() => startTranslations())

it('translates default names into the user’s language', () => {
  expect(defaultTypeNames).toEqual([english.events.rsvpGoing, japanese.events.rsvpGoing])
  expect(['参加', 'VIP', undefined].map(registrationTypeName)).toEqual(['Going', 'VIP', ''])
})
