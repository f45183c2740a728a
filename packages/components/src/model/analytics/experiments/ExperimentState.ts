/*
 * Works out which variants an installation gets and which flag values follow from them.
 * `initialize` first records the chosen variants and their overrides, then checks the definitions
 * against the flag registry and, if they are all valid, runs the waiting listeners. Flags look
 * their value up here on each read, so a manual value in the store takes effect without another
 * `initialize`.
 */
import {BuildVariant} from '@/config/buildVariants'
import type {ExperimentDefinition, FlagOverride} from './experimentDefinition'
import {ExperimentFlagRegistry} from './ExperimentFlagRegistry'
import type {ExperimentsSliceState, FlagValue} from './experimentsSlice'
import {seededRandom} from './seededRandom'

export type ExperimentsStore = {
  dispatch: (action: {payload: string; type: string}) => unknown
  getState: () => {experiments: ExperimentsSliceState}
}

type SetUp = {
  buildVariant: BuildVariant
  diversionKey: string
  experiments: readonly ExperimentDefinition[]
  platform: string
  store: ExperimentsStore
}

const isValidOverride = ({booleanValue, name, stringValue}: FlagOverride) => {
  const registry = ExperimentFlagRegistry.getInstance()
  // A boolean value decides alone: if both values are set, `stringValue` is neither checked here
  // nor used by `initialize`.
  if (booleanValue !== undefined) return registry.getBooleanFlag(name) !== undefined
  if (stringValue === undefined) return false
  const flag = registry.getStringFlag(name)
  // If `supportedValues` is null, the flag accepts every text.
  return flag !== undefined && (flag.supportedValues?.includes(stringValue) ?? true)
}

const isValid = ({variants = []}: ExperimentDefinition) =>
  variants.every(({overrides = []}) => overrides.every(isValidOverride))

/** Picks the variant for an installation, or undefined if it doesn't take part. */
export const divertedVariant = (
  {experimentId, percentage, platforms = [], variants = []}: ExperimentDefinition,
  {diversionKey, platform}: {diversionKey: string; platform: string},
  random = seededRandom,
) => {
  if (platforms.length > 0 && !platforms.includes(platform)) return undefined
  const value = random(`${experimentId}${diversionKey}`)
  // With `percentage` 0.5 and two variants, each variant covers a width of 0.25, so the value 0.3
  // gives 1.2 and thus index 1.
  if (value >= percentage) return undefined
  // Rounding may otherwise give an index equal to the number of variants.
  const index = Math.floor(value / (percentage / variants.length))
  // Without variants the width is infinite and the index 0, so the lookup at -1 gives undefined.
  return variants[Math.min(index, variants.length - 1)]
}

/** The flag values that result from this installation's experiments. */
export class ExperimentState {
  private buildVariant: BuildVariant = BuildVariant.PRODUCTION
  private readonly experimentsDiverted = new Map<string, string>()
  private healthy = false
  private healthListeners: (() => void)[] = []
  private readonly overrides = new Map<string, FlagValue>()
  private store: ExperimentsStore | undefined

  initialize({buildVariant, diversionKey, experiments, platform, store}: SetUp) {
    this.buildVariant = buildVariant
    this.store = store
    for (const experiment of experiments) {
      const variant = divertedVariant(experiment, {diversionKey, platform})
      if (!variant) continue
      this.experimentsDiverted.set(experiment.name, variant.name)
      for (const {booleanValue, name, stringValue} of variant.overrides ?? []) {
        const value = booleanValue ?? stringValue
        // If two chosen variants set the same flag, the experiment later in the list wins.
        if (value !== undefined) this.overrides.set(name, value)
      }
    }
    // This covers experiments the installation doesn't take part in as well, so the result is the
    // same on every installation. An empty list is valid.
    this.healthy = experiments.every(isValid)
    if (!this.healthy) return
    // `healthy` is already true here, so a listener that registers another one gets that one
    // called at once.
    for (const listener of this.healthListeners) listener()
    this.healthListeners = []
  }

  /** `getBoolean` and `getString` don't check the type of values that were set manually. */
  getBoolean(name: string) {
    return this.getFlagValue(name) as [boolean | null, BuildVariant]
  }

  getString(name: string) {
    return this.getFlagValue(name) as [string | null, BuildVariant]
  }

  getFlagValue(name: string): [FlagValue | null, BuildVariant] {
    // A manual `false` counts as a value, because `??` skips only null and undefined. Before
    // `initialize` there is no store, and the result is null with the production variant.
    const manualValue = this.store?.getState().experiments.flagOverrides?.[name]
    return [manualValue ?? this.overrides.get(name) ?? null, this.buildVariant]
  }

  getDivertedExperiments(): Record<string, string> {
    return Object.fromEntries(this.experimentsDiverted)
  }

  isHealthy() {
    return this.healthy
  }

  /** Calls the listener as soon as all definitions are valid. Returns a function to cancel. */
  whenHealthy(listener: () => void) {
    if (this.healthy) listener()
    else this.healthListeners.push(listener)
    return () => {
      this.healthListeners = this.healthListeners.filter(other => other !== listener)
    }
  }
}
