import {applyTicks, findRoleChanges, toRoleTicks} from './roleTicks'

const heldIds = ['hosts', 'justMade']
const offeredIds = ['admin', 'hosts', 'pacers']

it('changes only roles that the admin checked or unchecked, and keeps held roles missing from the list', () => {
  const ticks = toRoleTicks(['pacers'], {heldIds, offeredIds})
  expect(applyTicks(heldIds, ticks)).toEqual(['justMade', 'pacers'])
  expect(findRoleChanges(heldIds, ticks)).toEqual({
    addedRoleIds: ['pacers'],
    removedRoleIds: ['hosts'],
  })
})

it('sends no change for a role that was checked and unchecked, or that another admin has removed', () => {
  const ticks = toRoleTicks(['hosts'], {heldIds, offeredIds})
  expect(findRoleChanges(heldIds, ticks)).toEqual({})
  expect(findRoleChanges(['justMade'], {hosts: false})).toEqual({})
})
