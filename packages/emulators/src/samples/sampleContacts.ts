import {contactKey} from '../records/contacts.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {openSupportChat} from './openSupportChat.ts'
import {fullNameOf} from './samplePeople.ts'

/** 555-01xx numbers are reserved for fictional use. */
export const neighbourNumber = (index: number) => `+1646555${String(101 + index).padStart(4, '0')}`

type SampleContact = {firstName: string; lastName: string; number: string}

/** A phone's address book, with differently formatted numbers. Some contacts aren't Zorvi users. */
const sampleContacts: readonly SampleContact[] = [
  {firstName: 'Ben', lastName: 'Okafor', number: '(646) 555-0102'},
  {firstName: 'Elise', lastName: 'Fontaine', number: '646-555-0105'},
  {firstName: 'Grace', lastName: 'Whitlock', number: '+1 646 555 0107'},
  {firstName: 'José', lastName: 'Arroyo', number: '(718) 555-0144'},
  {firstName: 'Kenji', lastName: 'Morita', number: '+1 202 555 0102'},
  {firstName: 'Marta', lastName: 'Kowal', number: '(718) 555-0161'},
  {firstName: 'Naomi', lastName: 'Feldman', number: '+1 (646) 555-0114'},
  {firstName: 'Rosa', lastName: 'Mendes', number: '646.555.0119'},
  {firstName: '結衣', lastName: '松井', number: '+1 646 555 0124'},
  {firstName: 'さくら', lastName: '平野', number: '+1 646 555 0132'},
  {firstName: 'Theo', lastName: 'Lang', number: '(212) 555-0170'},
]

const numbers = Object.fromEntries(
  sampleContacts.map(contact => [contactKey(contact.number), fullNameOf(contact)]),
)

/** The address book that the web app reads in place of a phone's. */
export const sampleAddressBook = () =>
  sampleContacts.map(({number, ...names}, index) => ({
    ...names,
    id: `sample-contact-${index}`,
    name: fullNameOf(names),
    phoneNumbers: [{label: 'mobile', number}],
  }))

/** Adds contacts as if another phone had uploaded them, so that discovery shows groups with friends. */
export const addSampleContacts = ({database}: World, userId: string) =>
  database.write({[`uploadedContacts/${userId}/former-phone`]: numbers})

/** Gives new users contacts and a support chat. */
export const onUsersCreated: DatabaseTrigger = (world, paths) => {
  for (const [area, userId, field] of paths) {
    if (area !== 'userSettings' || !userId || field !== 'creationTimestamp') continue
    if (!world.database.read(`uploadedContacts/${userId}`)) addSampleContacts(world, userId)
    if (!world.database.read(`userChatState/support/${userId}`)) {
      openSupportChat(world.database, userId)
    }
  }
}
