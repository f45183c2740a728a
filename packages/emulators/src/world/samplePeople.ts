/** Those who can sign in at once: by SMS, and two of them by e-mail too. */
export const samplePeople = {
  leader: {
    email: 'leader@example.com',
    firstName: 'Maya',
    lastName: 'Lindqvist',
    password: 'sample-password',
    phoneNumber: '+12025550101',
    userId: 'sample-leader',
  },
  member: {
    email: 'member@example.com',
    firstName: 'Kenji',
    lastName: 'Morita',
    phoneNumber: '+12025550102',
    userId: 'sample-member',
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
