/*
 * Defines flags that look up their value by name in the experiment state and fall back to their
 * own default. Constructing a flag also registers it, so that experiments may set it. Values
 * aren't cached, so each `value()` call sees the current manual values.
 */
import {BuildVariant} from '@/config/buildVariants'
import {ExperimentFlagRegistry} from './ExperimentFlagRegistry'
import type {ExperimentState} from './ExperimentState'

export class BooleanFlag {
  readonly name: string
  private readonly defaultValue: boolean
  private readonly defaultValueForTesting: boolean
  private readonly state: ExperimentState

  /** Builds other than production use `defaultValueForTesting`. */
  constructor(
    state: ExperimentState,
    name: string,
    defaultValue: boolean,
    defaultValueForTesting = defaultValue,
  ) {
    this.defaultValue = defaultValue
    this.defaultValueForTesting = defaultValueForTesting
    this.name = name
    this.state = state
    ExperimentFlagRegistry.getInstance().addBooleanFlag(this)
  }

  value() {
    const [value, buildVariant] = this.state.getBoolean(this.name)
    // Only null means that nothing is set; `false` from an experiment or a manual value must win
    // over the default.
    if (value !== null) return value
    // A flag with the defaults false and true is off in production and on in a beta build, unless
    // a value is set.
    return buildVariant === BuildVariant.PRODUCTION
      ? this.defaultValue
      : this.defaultValueForTesting
  }
}

/** @public */
export class StringFlag {
  readonly name: string
  readonly supportedValues: readonly string[] | null
  private readonly defaultValue: string
  private readonly state: ExperimentState

  constructor(
    state: ExperimentState,
    name: string,
    defaultValue: string,
    supportedValues: readonly string[] | null = null,
  ) {
    this.defaultValue = defaultValue
    this.name = name
    this.state = state
    this.supportedValues = supportedValues
    ExperimentFlagRegistry.getInstance().addStringFlag(this)
  }

  value() {
    // Unlike boolean flags, text flags have the same default in all builds.
    return this.state.getString(this.name)[0] ?? this.defaultValue
  }
}
