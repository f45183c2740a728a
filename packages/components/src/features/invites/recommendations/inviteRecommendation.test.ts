import {toDeviceContacts} from '@/model/invites/contacts/deviceContact'
import {resolveRecommendations} from './inviteRecommendation'

const contacts = toDeviceContacts([
  {firstName: 'Rosa', id: '1', phoneNumbers: [{number: '(646) 555-0119'}]},
  {
    firstName: 'Ben',
    id: '2',
    phoneNumbers: [
      {label: 'work', number: '+1 646 555 0103'},
      {label: 'mobile', number: '+1 646 555 0102'},
    ],
  },
  {id: '3', name: 'Pizza', phoneNumbers: [{number: '+1 646 555 0199'}]},
])

const recommendations = [
  {phoneNumberLast10: '0000000000'},
  {contactBookName: 'Kenji', userId: 'kenji'},
  {contactBookName: 'old name', phoneNumberLast10: '6465550102'},
  {contactBookName: 'old name', phoneNumberLast10: '6465550102'},
  {contactBookName: 'old name', phoneNumberLast10: '6465550103'},
  {phoneNumberLast10: '6465550199'},
  {phoneNumberLast10: '6465550119'},
]

it('uses the names from the phone’s contacts, and shows each contact once', () => {
  expect(resolveRecommendations(recommendations, contacts)).toEqual([
    {contactBookName: 'Kenji', userId: 'kenji'},
    {contactBookName: 'Ben', phoneNumber: '+1 646 555 0102'},
    {contactBookName: 'Rosa', phoneNumber: '(646) 555-0119'},
  ])
  expect(resolveRecommendations(recommendations, contacts, 2)).toHaveLength(2)
})
