import {BuildVariant} from '@/config/buildVariants'
import type {ExperimentDefinition, FlagOverride} from './experimentDefinition'
import {ExperimentFlagRegistry} from './ExperimentFlagRegistry'
import type {ExperimentsSliceState, FlagValue} from './experimentsSlice'
import {seededDraw} from './seededDraw'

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
  if (booleanValue !== undefined) return registry.getBooleanFlag(name) !== undefined
  if (stringValue === undefined) return false
  const flag = registry.getStringFlag(name)
  return flag !== undefined && (flag.supportedValues?.includes(stringValue) ?? true)
}

const isValid = ({variants = []}: ExperimentDefinition) =>
  variants.every(({overrides = []}) => overrides.every(isValidOverride))

/** The variant that an installation gets, or none when it stays outside the experiment. */
export const divertedVariant = (
  {experimentId, percentage, platforms = [], variants = []}: ExperimentDefinition,
  {diversionKey, platform}: {diversionKey: string; platform: string},
  draw = seededDraw,
) => {
  if (platforms.length > 0 && !platforms.includes(platform)) return undefined
  const drawn = draw(`${experimentId}${diversionKey}`)
  if (drawn >= percentage) return undefined
  // Dividing a draw just below the percentage may round up to the number of variants.
  const index = Math.floor(drawn / (percentage / variants.length))
  return variants[Math.min(index, variants.length - 1)]
}

/** What this installation's experiments make of the flags. */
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
        if (value !== undefined) this.overrides.set(name, value)
      }
    }
    this.healthy = experiments.every(isValid)
    if (!this.healthy) return
    for (const listener of this.healthListeners) listener()
    this.healthListeners = []
  }

  /** Neither of these two looks at the type: what was set by hand counts as it is. */
  getBoolean(name: string) {
    return this.getFlagValue(name) as [boolean | null, BuildVariant]
  }

  getString(name: string) {
    return this.getFlagValue(name) as [string | null, BuildVariant]
  }

  getFlagValue(name: string): [FlagValue | null, BuildVariant] {
    const byHand = this.store?.getState().experiments.flagOverrides?.[name]
    return [byHand ?? this.overrides.get(name) ?? null, this.buildVariant]
  }

  getDivertedExperiments(): Record<string, string> {
    return Object.fromEntries(this.experimentsDiverted)
  }

  isHealthy() {
    return this.healthy
  }

  /** Calls back at once or as soon as all definitions proved valid; the answer calls it off. */
  whenHealthy(listener: () => void) {
    if (this.healthy) listener()
    else this.healthListeners.push(listener)
    return () => {
      this.healthListeners = this.healthListeners.filter(other => other !== listener)
    }
  }
}
