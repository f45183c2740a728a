import {givenAndFamilyName} from './givenAndFamilyName'

it.each([
  [{firstName: '佐藤', fullName: '佐藤 健', lastName: '健'}, ['健', '佐藤']],
  [{firstName: '健', fullName: '佐藤 健', lastName: '佐藤'}, ['健', '佐藤']],
  [{firstName: 'Kenji', fullName: 'Kenji Morita', lastName: 'Morita'}, ['Kenji', 'Morita']],
  [{firstName: '佐藤健'}, ['佐藤健', '']],
])('splits %j into given and family name %j', (person, names) =>
  expect(givenAndFamilyName(person)).toEqual(names),
)
