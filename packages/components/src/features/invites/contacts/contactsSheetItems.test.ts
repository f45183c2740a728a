import {toDeviceContacts} from '@/model/invites/contacts/deviceContact'
import {filterItems, toEntries} from './contactsSheetItems'

const contacts = toDeviceContacts([
  {
    firstName: 'Zoe',
    id: '1',
    phoneNumbers: [
      {label: 'home', number: '1'},
      {label: 'mobile', number: '2'},
    ],
  },
  {firstName: 'José', id: '2', lastName: 'Arroyo', phoneNumbers: [{number: '3'}]},
  {firstName: 'Nobody', id: '3'},
])
const entries = toEntries([{contactBookName: 'Josephine', userId: 'jo'}], contacts)

it.each([
  [
    '',
    ['members:inviteRecommendations', 'Josephine', 'invites:phoneContacts', 'José Arroyo', 'Zoe'],
  ],
  [' jose', ['members:inviteRecommendations', 'Josephine', 'invites:phoneContacts', 'José Arroyo']],
  ['zo', ['invites:phoneContacts', 'Zoe']],
  ['x', []],
])('finds people by "%s"', (filter, expected) => {
  const items = filterItems(entries, filter)
  expect(items.map(item => (typeof item === 'string' ? item : item.fullName))).toEqual(expected)
})

it('prefers the mobile number', () => {
  expect(entries[1].map(({phoneNumber}) => phoneNumber)).toEqual(['3', '2'])
})
