import {toStoredIconName, toLucideIconName} from './iconNames'

it.each([
  ['PartyPopper', 'party-popper'],
  ['AArrowDown', 'a-arrow-down'],
  ['ArrowDown01', 'arrow-down-0-1'],
  ['ArrowUpAZ', 'arrow-up-a-z'],
  ['Clock10', 'clock-10'],
  ['Axis3d', 'axis-3d'],
  ['Grid2x2Check', 'grid-2x2-check'],
])('%s is stored as %s, and converted back', (name, stored) => {
  expect(toStoredIconName(name)).toBe(stored)
  expect(toLucideIconName(stored)).toBe(name)
})
