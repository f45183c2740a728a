import {accessRules} from '../accessRules.ts'
import {followUpWrites} from '../followUps.ts'
import {copySamples} from '../testWorld.ts'
import {World} from '../World.ts'
import {samplePeople} from '../world/samplePeople.ts'
import {forgetPerson, keptRecords} from './forgetPerson.ts'

/** "a|b/$user" is two places. */
const spellOut = ([step, ...others]: readonly string[]): string[] =>
  step === undefined
    ? ['']
    : step.split('|').flatMap(name => spellOut(others).map(rest => `${name}/${rest}`))

const places = new Set(
  accessRules
    .map(([pattern]) => pattern.split('/'))
    .filter(steps => steps.includes('$user'))
    .flatMap(steps => spellOut(steps.slice(0, steps.indexOf('$user') + 1)))
    .map(place => place.slice(0, -1)),
)

it('leaves nothing of a person in any place of their own, but for what is named as kept', () => {
  const {userId} = samplePeople.member
  const ids: Record<string, string> = {$group: 'sample-runners', $user: userId}
  const pathOf = (place: string) => place.replace(/\$\w*/g, name => ids[name] ?? 'sample-weekly')
  const world = new World({print: () => undefined, projectId: 'test'})
  const {database} = world
  copySamples(world)
  // Where the samples tell nothing, something has to stand that could be left.
  const empty = [...places].map(pathOf).filter(path => database.read(path) === null)
  database.write(Object.fromEntries(empty.map(path => [path, 'something'])))
  followUpWrites(world)
  forgetPerson(world, userId)
  const left = [...places].filter(place => database.read(pathOf(place)) !== null)
  expect(left.toSorted()).toEqual(Object.keys(keptRecords).toSorted())
})
