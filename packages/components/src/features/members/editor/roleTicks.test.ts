import {applyTicks, findRoleChanges, readTicks} from './roleTicks'

const heldIds = ['hosts', 'justMade']
const offeredIds = ['admin', 'hosts', 'pacers']

it('changes what was ticked alone, and never a role that is not offered yet', () => {
  const ticks = readTicks(['pacers'], {heldIds, offeredIds})
  expect(applyTicks(heldIds, ticks)).toEqual(['justMade', 'pacers'])
  expect(findRoleChanges(heldIds, ticks)).toEqual({
    addedRoleIds: ['pacers'],
    removedRoleIds: ['hosts'],
  })
})

it('sends nothing for a role that was ticked and unticked, or taken away by somebody else', () => {
  const ticks = readTicks(['hosts'], {heldIds, offeredIds})
  expect(findRoleChanges(heldIds, ticks)).toEqual({})
  expect(findRoleChanges(['justMade'], {hosts: false})).toEqual({})
})
