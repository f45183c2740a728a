import {databasePath} from './databasePath'

it('builds a path from fixed segments and ids', () => {
  expect(databasePath`/users/${'a-1'}/seen/${7}`).toBe('/users/a-1/seen/7')
})

it.each(['', 'a/b', 'a.b', '#', '$a', '[0]', 'a\n'])('rejects the id %j', id => {
  expect(() => databasePath`/users/${id}/name`).toThrow('Not a database key')
})
