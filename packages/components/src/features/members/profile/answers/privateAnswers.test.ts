/*
 * Checks how listPrivateAnswers turns requested fields and stored answers into labels and display
 * text.
 */
import {listPrivateAnswers} from './privateAnswers'

// Returns the part of the key after the colon, so 'shared:private' becomes 'private' and the
// expectations don't depend on translated wording.
jest.mock('@/translations/translate', () => ({t: (key: string) => key.split(':')[1]}))

const requestedFields = {
  customQuestions: {shoes: 'Shoe size?'},
  emergencyContact: true,
  gender: true,
  mailingAddress: true,
}

it('formats the answers, without separators for missing parts', () => {
  const answers = listPrivateAnswers(requestedFields, {
    addressCity: 'Portside',
    addressLine1: 'Mill Lane 14',
    addressZip: '04101',
    customResponses: {shoes: '42'},
    emergencyContactName: 'Ines',
    emergencyContactRelationship: 'sister',
    gender: 'nonBinary',
  })
  // The order is fixed by the function: the custom question is requested first but listed last.
  expect(answers).toEqual([
    {label: 'mailingAddress', value: 'Mill Lane 14\nPortside, 04101'},
    {label: 'emergencyContact', value: 'Ines (sister)'},
    {label: 'gender', value: 'genderNonBinary'},
    {label: 'Shoe size?', value: '42'},
  ])
  // Unanswered fields keep their place with an empty value.
  expect(listPrivateAnswers(requestedFields, {}).map(({value}) => value)).toEqual(['', '', '', ''])
})
