import {contactKey} from '../records/contacts.ts'
import type {DatabaseTrigger, World} from '../World.ts'
import {openSupportChat} from './openSupportChat.ts'

/**
 * A phone's address book, with names and numbers as people store them. Some contacts aren't Zorvi users, and
 * one is a company.
 */
const sampleContacts: [name: string, ...numbers: string[]][] = [
  ['Ben 🏃🏿‍♂️ Okafor', '+1 (212) 555-0182', '(646) 555-0102'],
  ['Élise (pottery)', '646-555-0105'],
  ['Grace O’Brien', '+353 (0)20 910 0107'],
  ['José Arroyo', '(718) 555-0144', '+34 900 000 144'],
  // iPhones add invisible characters to copied numbers.
  ['Kenji Morita', '\u202a+1 (202) 555‑0102\u202c'],
  ['Mum ❤️', '+44 7700 900161', '020 7946 0161'],
  ['NAOMI', '1 646 555 0114'],
  ['Pier Café', '212-555-0190'],
  ['Rosa Mendes', '646.555.0119'],
  ['Sarah Kim', '07700 900138'],
  ['松井 結衣', '０９０－０００１－２３２４'],
  ['平野さくら🌸', '0081 90 0001 2332'],
  ['Theo Lang', '(212) 555-0170'],
]

const numbers = Object.fromEntries(
  sampleContacts.flatMap(([name, ...own]) => own.map(number => [contactKey(number), name])),
)

/** The address book that the web app reads in place of a phone's. */
export const sampleAddressBook = () =>
  sampleContacts.map(([name, ...own], index) => ({
    firstName: name === 'Pier Café' ? undefined : name,
    id: `sample-contact-${index}`,
    name,
    phoneNumbers: own.map((number, place) => ({label: place ? 'mobile' : 'home', number})),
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
