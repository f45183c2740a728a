import {startTranslations} from '@/translations/startTranslations'
import {
  describePlan,
  formatAddress,
  formatBirthday,
  formatEmergencyContact,
  formatTimestamp,
} from './insightTexts'

startTranslations()

const settings = {membershipPlans: {gold: {name: 'Gold'}, tin: {name: 'Tin'}}}

it.each([
  ['a group without paid membership', null, undefined, undefined, 'Membership not configured'],
  [
    'the plan of an active subscription',
    settings,
    undefined,
    {priceId: 'tin', status: 'active'},
    'Tin',
  ],
  [
    'the plan assigned by an admin before the paid one',
    settings,
    'gold',
    {priceId: 'tin', status: 'active'},
    'Gold',
  ],
  [
    'a canceled subscription as no plan',
    settings,
    undefined,
    {priceId: 'tin', status: 'canceled'},
    'None',
  ],
  ['an unknown plan with an empty text', settings, 'iron', undefined, ''],
])('describes %s', (_, group, assigned, subscription, expected) => {
  expect(describePlan(group, assigned, subscription)).toBe(expected)
})

it.each([
  ['1990-03-05', 'en', 'Mar 5, 1990'],
  ['1990-03-05', 'ja', '1990年3月5日'],
  ['2001-02-30', 'en', 'Invalid'],
  ['soon', 'en', 'Invalid'],
  [undefined, 'en', 'Not set'],
])('formats the birthday %p in %p', (birthDate, language, expected) => {
  expect(formatBirthday(birthDate, language)).toBe(expected)
})

it('shows "Not set" without data, and omits empty parts', () => {
  expect([formatTimestamp(), formatAddress({}), formatEmergencyContact({})]).toEqual(
    Array(3).fill('Not set'),
  )
  expect(formatAddress({addressCity: 'Kyoto', addressLine2: 'Room 3', addressZip: '600'})).toBe(
    'Room 3\nKyoto, 600',
  )
  expect(formatEmergencyContact({emergencyContactName: 'Aki'})).toBe('Aki ()\n')
})

it('formats a Japanese address from the postal code down to the building', () => {
  const info = {addressCity: '渋谷区', addressLine1: '神南1-2-3', addressLine2: '101号室'}
  expect(formatAddress({...info, addressState: '東京都', addressZip: '150-0041'})).toBe(
    '〒150-0041\n東京都渋谷区神南1-2-3\n101号室',
  )
})
