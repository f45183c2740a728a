/*
 * Assigns the installation to experiments once per app start and answers which experiments and
 * variants are defined. It takes the diversion key from the store, or creates and stores one, and
 * passes it on to the state that computes the flag values.
 */
import type {BuildVariant} from '@/config/buildVariants'
import {randomUuid} from '@/model/device/randomUuid'
import type {ExperimentDefinition} from './experimentDefinition'
import {ExperimentDiversionKeyInitialized} from './experimentsSlice'
import {ExperimentState, type ExperimentsStore} from './ExperimentState'

export class ExperimentDiversion {
  private experimentConfig: readonly ExperimentDefinition[] = []
  private initializing = false
  private readonly instance = new ExperimentState()

  /** Called once per app start, after the store is restored. Later calls do nothing. */
  initialize(
    store: ExperimentsStore,
    experiments: readonly ExperimentDefinition[],
    platform: string,
    buildVariant: BuildVariant,
  ) {
    if (this.initializing) return
    this.initializing = true
    this.experimentConfig = experiments
    let diversionKey = store.getState().experiments.experimentDiversionKey
    if (!diversionKey) {
      diversionKey = randomUuid()
      // Storing the key lets later starts with the same stored state give the same variants.
      store.dispatch(ExperimentDiversionKeyInitialized(diversionKey))
    }
    this.instance.initialize({buildVariant, diversionKey, experiments, platform, store})
  }

  getState() {
    // The state is the same object before and after `initialize`, so flags can be constructed with
    // it beforehand.
    return this.instance
  }

  isExperimentDefined(name: string) {
    return this.experimentConfig.some(experiment => experiment.name === name)
  }

  isExperimentVariantDefined(name: string, variantName: string) {
    const experiment = this.experimentConfig.find(candidate => candidate.name === name)
    return experiment?.variants?.some(variant => variant.name === variantName) ?? false
  }
}

export const Experiments = new ExperimentDiversion()
