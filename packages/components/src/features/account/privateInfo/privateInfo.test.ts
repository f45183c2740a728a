import {startTranslations} from '@/translations/startTranslations'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {findNextField} from './fieldOrder'
import {findNewAnswers, startForm} from './privateInfoForm'
import {PrivateInfoSchema} from './PrivateInfoSchema'
import {UserHasCompletedPrivateInfo} from './userHasCompletedPrivateInfo'

beforeAll(() => startTranslations())

const account = {email: 'mia@example.com', phoneNumber: ''}
const everything = {
  birthDate: true,
  customQuestions: {q1: 'Shoe size?'},
  emergencyContact: true,
  gender: true,
  ghin: true,
  mailingAddress: true,
  phoneNumber: true,
}

it.each([
  ['nothing asked', {}, {}, true],
  ['a GHIN number, which is optional', {ghin: true}, {}, true],
  [
    'an address without its second line',
    {mailingAddress: true},
    {addressCity: 'Rye', addressLine1: '1 Mill Ln', addressState: 'NY', addressZip: '1'},
    true,
  ],
  [
    'an address without its state',
    {mailingAddress: true},
    {addressCity: 'Rye', addressLine1: '1 Mill Ln', addressZip: '1'},
    false,
  ],
  [
    'an own question with an empty answer',
    {customQuestions: {q1: 'Size?'}},
    {customResponses: {q1: ''}},
    false,
  ],
  ['an answer to a question that is gone', {}, {customResponses: {old: ''}}, true],
  ['a phone number', {phoneNumber: true}, {}, false],
])('complete: %s', (_, settings, answers, isComplete) =>
  expect(UserHasCompletedPrivateInfo(account.email, '', settings, answers)).toBe(isComplete),
)

it('a verified number answers for the phone, and nobody is complete without an address for mail', () => {
  const settings = {phoneNumber: true}
  expect(UserHasCompletedPrivateInfo(account.email, '+12025550102', settings, {})).toBe(true)
  expect(UserHasCompletedPrivateInfo('', '+12025550102', {}, {email: 'a@example.com'})).toBe(false)
})

const complaintsOf = (changes: object, settings: object = everything) => {
  const values = {...startForm(settings, account, {}), ...changes}
  const {error} = PrivateInfoSchema(values).safeParse(values)
  return Object.fromEntries(
    (error?.issues ?? []).map(({message, path}) => [path.join('.'), message]),
  )
}

const answered = {
  addressCity: 'Rye',
  addressLine1: '1 Mill Lane',
  addressState: 'NY',
  addressZip: '10580',
  birthDay: '29',
  birthMonth: '2',
  birthYear: '2004',
  customResponses: {q1: '42'},
  emergencyContactName: 'Ann',
  emergencyContactPhoneNumber: '2025550102',
  emergencyContactRelationship: 'Sister',
  gender: 'decline',
  phoneNumber: '2025550103',
}

it.each([
  ['all that is asked', {}, {}],
  ['a day of another month', {birthDay: '31'}, {birthDay: expect.stringContaining('29')}],
  ['a leap day', {birthYear: '2003'}, {birthDay: expect.stringContaining('28')}],
  ['a day whose month is still to come', {birthDay: '31', birthMonth: '1'}, {}],
  ['a day that no month has', {birthDay: '32'}, {birthDay: expect.stringContaining('Day')}],
  [
    'a year long ago',
    {birthDay: '1', birthYear: String(new Date().getFullYear() - 121)},
    {birthYear: 'Invalid'},
  ],
  ['a short GHIN number', {ghin: '123456'}, {ghin: 'Invalid'}],
  ['a Japanese prefecture', {addressState: '神奈川県'}, {}],
  ['a state of one letter', {addressState: 'N'}, {addressState: 'Invalid state'}],
  ['an unanswered question', {customResponses: {}}, {'customResponses.q1': 'Required'}],
])('checks %s', (_, changes, complaints) =>
  expect(complaintsOf({...answered, ...changes})).toEqual(complaints),
)

it('only what the record lacks is sent, and a date as a whole', () => {
  const stored = {birthDate: '2004-2-29', customResponses: {q1: '42', q2: 'Yes'}, gender: 'male'}
  const form = startForm(everything, account, stored)
  const changed = {...form, birthDay: '28', customResponses: {q1: '43', q2: 'Yes'}, ghin: '1234567'}
  expect(findNewAnswers(changed, stored)).toEqual({
    birthDay: '28',
    birthMonth: '2',
    birthYear: '2004',
    customResponses: {q1: '43'},
    email: account.email,
    ghin: '1234567',
  })
})

it('a stored answer to what is no longer asked can’t block the form', () => {
  expect(complaintsOf({addressState: 'N', ghin: '1'}, {})).toEqual({})
})

it('the return key leads through what shows, to the group’s own questions', () => {
  const values = startForm({customQuestions: {q1: 'Size?'}, phoneNumber: true}, account, {})
  expect(findNextField('email', values)).toBe('phoneNumber')
  expect(findNextField('phoneNumber', values)).toBe('customResponses.q1')
  expect(findNextField('customResponses.q1', values)).toBeUndefined()
})

it.each([
  ['en', ['birthMonth', 'birthDay', 'birthYear', 'addressLine1', 'addressLine2', 'addressCity']],
  ['ja', ['birthYear', 'birthMonth', 'birthDay', 'addressZip', 'addressState', 'addressCity']],
])('in %s, dates and addresses are asked for in their own order', async (language, expected) => {
  await TranslationEngine.changeLanguage(language)
  const values = startForm({birthDate: true, mailingAddress: true}, account, {})
  const fields: string[] = []
  for (let field = findNextField('email', values); field && fields.length < expected.length;) {
    fields.push(field)
    field = findNextField(field, values)
  }
  expect(fields).toEqual(expected)
  await TranslationEngine.changeLanguage('en')
})
