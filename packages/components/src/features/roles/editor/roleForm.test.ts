import {applyMemberChanges, findRoleFault, readPercentage, readRoleForm} from './roleForm'

it.each([
  ['nothing was changed', ['a', 'b'], ['a', 'b'], ['a', 'b', 'c'], 'a b c'],
  ['one was taken out', ['a', 'b'], ['a'], ['a', 'b', 'c'], 'a c'],
  ['one was added whom another admin added too', ['a'], ['a', 'd'], ['a', 'd'], 'a d'],
  ['another admin took one out', ['a', 'b'], ['a', 'b', 'd'], ['a'], 'a d'],
])('a save keeps what others did when %s', (_, before, after, current, expected) => {
  const changes = {after: new Set(after), before: new Set(before)}
  expect(applyMemberChanges(current, changes).join(' ')).toBe(expected)
})

it('shows a stored discount as people write it', () => {
  const {hasDiscount, percentage} = readRoleForm({benefits: {eventDiscountPercent: 0.07}})
  expect([hasDiscount, percentage]).toEqual([true, 7])
})

it.each([
  ['', 10, 'roles:mustHaveName'],
  ['Hosts', 150, 'roles:mustHaveValidDiscount'],
  ['Hosts', readPercentage('-5'), 'roles:mustHaveValidDiscount'],
  ['Hosts', readPercentage('100 %'), null],
  ['Hosts', readPercentage('none'), null],
])('a role "%s" with %i % is refused for %s', (name, percentage, fault) => {
  expect(findRoleFault({...readRoleForm(), hasDiscount: false, name, percentage})).toBe(fault)
})
