/*
 * Tests the path from an experiment definition to the value of a flag. Most cases go through
 * `start`, which builds a fresh diversion and store, declares two flags and then initializes; the
 * rule for picking a variant is tested directly with a fixed random value. The flag registry is
 * shared by all cases, so the flags declared first remain registered.
 */
import {configureStore} from '@reduxjs/toolkit'
import {BuildVariant} from '@/config/buildVariants'
import type {ExperimentDefinition} from './experimentDefinition'
import {ExperimentDiversion} from './Experiments'
import {
  ExperimentDiversionKeyInitialized,
  ExperimentFlagOverridden,
  ExperimentFlagsReset,
  ExperimentsReducer,
} from './experimentsSlice'
import {divertedVariant} from './ExperimentState'
import {BooleanFlag, StringFlag} from './flags'
import {seededRandom} from './seededRandom'

const experiment = (fields: Partial<ExperimentDefinition> = {}): ExperimentDefinition => ({
  experimentId: 1,
  name: 'Colours',
  percentage: 0.5,
  variants: [{name: 'red'}, {name: 'blue'}],
  ...fields,
})

const startStore = () => configureStore({reducer: {experiments: ExperimentsReducer}})

const start = (
  experiments: ExperimentDefinition[],
  {
    buildVariant = BuildVariant.PRODUCTION,
    store = startStore(),
  }: {
    buildVariant?: BuildVariant
    store?: ReturnType<typeof startStore>
  } = {},
) => {
  const diversion = new ExperimentDiversion()
  const state = diversion.getState()
  // The flags must be declared before `initialize`, which checks the overrides against the
  // registry.
  const flag = new BooleanFlag(state, 'IsNew', false, true)
  new StringFlag(state, 'Colour', 'red', ['red', 'blue'])
  diversion.initialize(store, experiments, 'ios', buildVariant)
  return {flag, state, store}
}

const three = [{name: 'v0'}, {name: 'v1'}, {name: 'v2'}]

// By default two variants share 0.5, so each covers 0.25: 0.2499 is still red, 0.25 is blue and
// 0.5 is outside. In the last case the division rounds up to 3, which the code limits to index 2.
it.each([
  ['the lowest value', {}, 0, 'red'],
  ['a value just below the boundary', {}, 0.2499, 'red'],
  ['a value on the boundary', {}, 0.25, 'blue'],
  ['a value equal to the percentage', {}, 0.5, undefined],
  ['another platform', {platforms: ['android']}, 0, undefined],
  ['its own platform', {platforms: ['android', 'ios']}, 0, 'red'],
  ['no variants', {variants: []}, 0, undefined],
  ['a value that rounds up', {percentage: 0.1, variants: three}, 0.09999999999999999, 'v2'],
])('picks the variant for %s', (_, fields, value, name) => {
  const installation = {diversionKey: 'key', platform: 'ios'}
  expect(divertedVariant(experiment(fields), installation, () => value)?.name).toBe(name)
})

it('spreads installations evenly, and independently for each experiment', () => {
  const keys = Array.from({length: 4000}, (_, index) => `installation-${index}`)
  const isInFirst = (id: number) => keys.filter(key => seededRandom(`${id}${key}`) < 0.25)
  const first = isInFirst(1)
  const inBoth = isInFirst(2).filter(key => first.includes(key))
  // With one digit, `toBeCloseTo` accepts a difference below 0.05.
  expect(first.length / keys.length).toBeCloseTo(0.25, 1)
  // If the draws for both ids were linked, this share would move away from 0.25, up to 1 for equal
  // draws.
  expect(inBoth.length / first.length).toBeCloseTo(0.25, 1)
})

it('creates the key once, and the same key gives the same variants', () => {
  // Twenty experiments make it very unlikely that two different keys give the same variants by
  // chance.
  const experiments = Array.from({length: 20}, (_, id) =>
    experiment({experimentId: id, name: `e${id}`, percentage: 0.9}),
  )
  const {state, store} = start(experiments)
  const key = store.getState().experiments.experimentDiversionKey
  const other = startStore()
  other.dispatch(ExperimentDiversionKeyInitialized(key))
  // The slice keeps the first key, so this one must have no effect.
  other.dispatch(ExperimentDiversionKeyInitialized('late'))
  // The 4 marks a random UUID, version 4.
  expect(key).toMatch(/^[\da-f]{8}-[\da-f]{4}-4/)
  expect(start(experiments, {store: other}).state.getDivertedExperiments()).toEqual(
    state.getDivertedExperiments(),
  )
  expect(other.getState().experiments.experimentDiversionKey).toBe(key)
})

it('prefers a manual flag value, then the variant, then the default of the build', () => {
  // With `percentage` 1 and a single variant every installation gets it, so the random key doesn't
  // matter.
  const isNew = experiment({
    percentage: 1,
    variants: [{name: 'on', overrides: [{booleanValue: true, name: 'IsNew'}]}],
  })
  const {flag, store} = start([isNew])
  expect(flag.value()).toBe(true)
  store.dispatch(ExperimentFlagOverridden({flagName: 'IsNew', value: false}))
  expect(flag.value()).toBe(false)
  // Manual values aren't checked for their type, so even a boolean flag returns this text.
  store.dispatch(ExperimentFlagOverridden({flagName: 'IsNew', value: 'half'}))
  expect(flag.value()).toBe('half')
  store.dispatch(ExperimentFlagsReset({}))
  // Without manual values the variant's override applies again.
  expect(flag.value()).toBe(true)
  expect(start([]).flag.value()).toBe(false)
  expect(start([], {buildVariant: BuildVariant.BETA}).flag.value()).toBe(true)
})

it.each([
  ['a known flag', {booleanValue: false, name: 'IsNew'}, true],
  ['a supported text', {name: 'Colour', stringValue: 'blue'}, true],
  ['an unsupported text', {name: 'Colour', stringValue: 'green'}, false],
  ['an unknown flag', {booleanValue: true, name: 'IsOld'}, false],
  ['no value', {name: 'IsNew'}, false],
])('validates an experiment that sets %s', (_, override, isHealthy) => {
  // The result doesn't depend on whether the random key puts the installation in the experiment,
  // since all definitions are validated.
  const variants = [{name: 'only', overrides: [override]}]
  const {state} = start([experiment({variants})])
  const listener = jest.fn()
  state.whenHealthy(listener)
  // The listener is added after `initialize`, so it is either called at once or not at all.
  expect([state.isHealthy(), listener.mock.calls.length]).toEqual([isHealthy, isHealthy ? 1 : 0])
})
