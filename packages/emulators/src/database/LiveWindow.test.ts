import {Database} from './Database.ts'
import {LiveWindow} from './LiveWindow.ts'
import {selectWindow} from './queries.ts'
import type {Query} from './queries.ts'

const keyCount = 12

/** A deterministic random number generator: returns a number from 0 to `sides` - 1. */
const createDice = () => {
  let state = 1
  return (sides: number) => {
    state = (state * 48_271) % 2_147_483_647
    return state % sides
  }
}

it.each<[string, Query]>([
  ['starting at a value', {i: 'at', sin: true, sp: 4}],
  ['within a range', {ein: false, ep: 7, i: 'at', sp: 2}],
  ['the last three', {i: 'at', l: 3, vf: 'r'}],
  ['the first three of a range', {i: 'at', l: 3, sp: 3, vf: 'l'}],
  ['the last three by key', {i: '.key', l: 3, vf: 'r'}],
])('has the same children as a query of the whole list: %s', (_, query) => {
  const roll = createDice()
  const database = new Database()
  const window = new LiveWindow(query)
  let children = window.read(null)
  for (let round = 0; round < 500; round += 1) {
    const keys = Array.from({length: 1 + roll(3)}, () => `k${roll(keyCount)}`)
    database.write(
      Object.fromEntries(keys.map(key => [`list/${key}`, roll(3) ? {at: roll(10), round} : null])),
    )
    const list = database.get(['list'])
    const updated = window.update(list, keys)
    if (updated !== undefined) children = updated
    expect(children).toEqual(selectWindow(list, query))
  }
})
