import {findRoleFault, readPercentage, readRoleForm} from './roleForm'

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
