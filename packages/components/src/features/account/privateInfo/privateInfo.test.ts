import {startTranslations} from '@/translations/startTranslations'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {findNextField, isFieldFull} from './fieldOrder'
import {findChangedAnswers, getInitialValues} from './privateInfoValues'
import {PrivateInfoSchema} from './PrivateInfoSchema'
import {UserHasCompletedPrivateInfo} from './userHasCompletedPrivateInfo'

beforeAll(() => startTranslations())

const account = {email: 'mia@example.com', phoneNumber: ''}
const allQuestions = {
  birthDate: true,
  customQuestions: {q1: 'Shoe size?'},
  emergencyContact: true,
  gender: true,
  ghin: true,
  mailingAddress: true,
  phoneNumber: true,
}

it.each([
  ['no questions', {}, {}, true],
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
    'a custom question with an empty answer',
    {customQuestions: {q1: 'Size?'}},
    {customResponses: {q1: ''}},
    false,
  ],
  ['an answer to a deleted question', {}, {customResponses: {old: ''}}, true],
  ['a phone number', {phoneNumber: true}, {}, false],
])('tells whether the answers are complete with %s', (_, settings, answers, isComplete) =>
  expect(UserHasCompletedPrivateInfo(account.email, '', settings, answers)).toBe(isComplete),
)

it('a verified phone number counts as an answer, and an email address is always required', () => {
  const settings = {phoneNumber: true}
  expect(UserHasCompletedPrivateInfo(account.email, '+12025550102', settings, {})).toBe(true)
  expect(UserHasCompletedPrivateInfo('', '+12025550102', {}, {email: 'a@example.com'})).toBe(false)
})

const findErrors = (changes: object, settings: object = allQuestions) => {
  const values = {...getInitialValues(settings, account, {}), ...changes}
  const {error} = PrivateInfoSchema(values).safeParse(values)
  return Object.fromEntries(
    (error?.issues ?? []).map(({message, path}) => [path.join('.'), message]),
  )
}

const validAnswers = {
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
  ['valid answers', {}, {}],
  [
    'a day that the month doesn’t have',
    {birthDay: '31'},
    {birthDay: expect.stringContaining('29')},
  ],
  [
    'February 29 outside a leap year',
    {birthYear: '2003'},
    {birthDay: expect.stringContaining('28')},
  ],
  ['the last day of a long month', {birthDay: '31', birthMonth: '1'}, {}],
  ['day 32', {birthDay: '32'}, {birthDay: expect.stringContaining('Day')}],
  [
    'a birth year 121 years ago',
    {birthDay: '1', birthYear: String(new Date().getFullYear() - 121)},
    {birthYear: 'Invalid'},
  ],
  ['a short GHIN number', {ghin: '123456'}, {ghin: 'Invalid'}],
  ['a Japanese prefecture', {addressState: '神奈川県'}, {}],
  ['a region outside the US', {addressState: 'New South Wales'}, {}],
  ['a state of one letter', {addressState: 'N'}, {addressState: 'Invalid state'}],
  ['an unanswered question', {customResponses: {}}, {'customResponses.q1': 'Required'}],
])('checks %s', (_, changes, errors) =>
  expect(findErrors({...validAnswers, ...changes})).toEqual(errors),
)

it('sends only changed answers, and a changed date with all its parts', () => {
  const stored = {birthDate: '2004-2-29', customResponses: {q1: '42', q2: 'Yes'}, gender: 'male'}
  const form = getInitialValues(allQuestions, account, stored)
  const changed = {...form, birthDay: '28', customResponses: {q1: '43', q2: 'Yes'}, ghin: '1234567'}
  expect(findChangedAnswers(changed, stored)).toEqual({
    birthDay: '28',
    birthMonth: '2',
    birthYear: '2004',
    customResponses: {q1: '43'},
    email: account.email,
    ghin: '1234567',
  })
})

it.each([
  ['en-US', true],
  ['en-AU', false],
  ['ja-JP', false],
])('in %s, a state is complete after two letters: %s', async (language, expected) => {
  await TranslationEngine.changeLanguage(language)
  expect(isFieldFull('addressState', 'NS')).toBe(expected)
  await TranslationEngine.changeLanguage('en')
})

it('ignores invalid answers to questions that are no longer asked', () => {
  expect(findErrors({addressState: 'N', ghin: '1'}, {})).toEqual({})
})

it('the return key moves through the visible fields, then through the custom questions', () => {
  const values = getInitialValues({customQuestions: {q1: 'Size?'}, phoneNumber: true}, account, {})
  expect(findNextField('email', values)).toBe('phoneNumber')
  expect(findNextField('phoneNumber', values)).toBe('customResponses.q1')
  expect(findNextField('customResponses.q1', values)).toBeUndefined()
})

it.each([
  ['en', ['birthMonth', 'birthDay', 'birthYear', 'addressLine1', 'addressLine2', 'addressCity']],
  ['ja', ['birthYear', 'birthMonth', 'birthDay', 'addressZip', 'addressState', 'addressCity']],
])('orders the fields of dates and addresses for the language %s', async (language, expected) => {
  await TranslationEngine.changeLanguage(language)
  const values = getInitialValues({birthDate: true, mailingAddress: true}, account, {})
  const fields: string[] = []
  for (let field = findNextField('email', values); field && fields.length < expected.length;) {
    fields.push(field)
    field = findNextField(field, values)
  }
  expect(fields).toEqual(expected)
  await TranslationEngine.changeLanguage('en')
})
