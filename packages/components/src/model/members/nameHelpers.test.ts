import {
  ResolveFirstAndLastName,
  ResolveFirstAndLastNameFromUser,
  ResolveFirstName,
  ResolveThreadNameForUser,
} from './nameHelpers'

describe('names', () => {
  it.each([
    ['Dr. Mira  Kessel', 'Mira', 'Kessel'],
    ['the Owl', 'Owl', ''],
    ['Lena Maria van Dorp', 'Lena', 'Maria van Dorp'],
    ['佐藤　健', '佐藤', '健'],
    ['', '', ''],
  ])('splits %j', (fullName, firstName, lastName) =>
    expect(ResolveFirstAndLastName(fullName)).toEqual([firstName, lastName]),
  )

  it('doesn’t read the last name from the full name if there is a first name', () =>
    expect(ResolveFirstAndLastNameFromUser({firstName: 'Kai', fullName: 'Kaito Brenn'})).toEqual([
      'Kai',
      '',
    ]))

  it.each([
    [{firstName: 'Kai', fullName: 'Kaito Brenn'}, 'Kai'],
    [{firstName: '김', fullName: '김 서연', lastName: '서연'}, '김 서연'],
  ])('calls %j %s', (user, name) => expect(ResolveFirstName(user)).toBe(name))

  const people = ['Ana B', 'Ben', 'Cy', 'Dee', 'Eli', 'Flo', 'Gus']
  const threadMembers = Object.fromEntries(people.map((fullName, id) => [`u${id}`, {fullName}]))

  it.each([
    [{memberCount: 8, threadMembers, threadType: 'chatGroup'}, 'Ben, Cy, Dee, Eli, Flo, ...'],
    [{memberCount: 6, threadMembers, threadType: 'chatGroup'}, 'Ben, Cy, Dee, Eli, Flo'],
    [{threadMembers: {u0: {fullName: 'Ana'}}, threadType: 'chatGroup'}, 'Group chat'],
    [{threadNameOverride: 'Ours', threadType: 'support'}, 'Zorvi Support'],
    [{threadNameOverride: 'Ours', threadType: 'chatDirect'}, 'Ours'],
    [{threadMetadata: {name: 'Trails'}, threadType: 'chatDirect'}, 'Direct message'],
    [{threadMetadata: {name: 'Trails'}, threadType: 'communityThread'}, 'Trails'],
    [{threadMetadata: null, threadType: 'communityThread'}, 'Community topic'],
  ])('names the chat %#', (thread, expected) =>
    expect(ResolveThreadNameForUser({...thread, recipientUserId: 'u0'})).toBe(expected),
  )
})
