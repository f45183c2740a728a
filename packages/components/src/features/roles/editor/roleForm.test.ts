import {validateRoleForm, parsePercentage, toRoleForm} from './roleForm'

it('converts a stored discount to a percentage', () => {
  const {hasDiscount, percentage} = toRoleForm({benefits: {eventDiscountPercent: 0.07}})
  expect([hasDiscount, percentage]).toEqual([true, 7])
})

it.each([
  ['', 10, 'roles:mustHaveName'],
  ['Hosts', 150, 'roles:mustHaveValidDiscount'],
  ['Hosts', parsePercentage('-5'), 'roles:mustHaveValidDiscount'],
  ['Hosts', parsePercentage('100 %'), null],
  ['Hosts', parsePercentage('none'), null],
])('a role "%s" with %i % discount has the error %s', (name, percentage, errorKey) => {
  expect(validateRoleForm({...toRoleForm(), hasDiscount: false, name, percentage})).toBe(errorKey)
})
