/** Sample users who can sign in by SMS. Some also have an e-mail address. */
export const samplePeople = {
  leader: {
    bio: 'Up before the gulls. I keep the route maps and the spare headlamps.',
    email: 'leader@example.com',
    firstName: 'Maya',
    lastName: 'Lindqvist',
    look: 'bun blond fair',
    password: 'sample-password',
    phoneNumber: '+12025550101',
    userId: 'sample-leader',
  },
  member: {
    bio: '朝のランニングとコーヒーが好きです。Happy to practise my English.',
    email: 'member@example.com',
    firstName: 'Kenji',
    lastName: 'Morita',
    look: 'short black tan',
    phoneNumber: '+12025550102',
    userId: 'sample-member',
  },
  supporter: {
    bio: 'Second alto, first at the biscuits.',
    email: 'supporter@example.com',
    firstName: 'Ines',
    lastName: 'Castellano',
    look: 'long brown olive',
    phoneNumber: '+12025550104',
    userId: 'sample-supporter',
  },
  visitor: {
    firstName: 'Noor',
    lastName: 'Haddad',
    phoneNumber: '+12025550103',
    userId: 'sample-visitor',
  },
} as const

export const isSamplePhoneNumber = (phoneNumber: string) =>
  Object.values(samplePeople).some(person => person.phoneNumber === phoneNumber)

export const isSampleEmail = (email: string) =>
  Object.values(samplePeople).some(person => 'email' in person && person.email === email)

/** The user id of one of the sample users who fill the groups and can't sign in. */
export const neighbour = (number: number) => `sample-neighbour-${String(number).padStart(2, '0')}`

export const neighbours = (first: number, count: number) =>
  Array.from({length: count}, (_, index) => neighbour(first + index))
