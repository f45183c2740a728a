// An experiment may only set flags that are declared by then.
import './ExperimentFlags'
import type {ExperimentDefinition} from './experimentDefinition'

/** The running experiments. */
export const ExperimentConfig: readonly ExperimentDefinition[] = []
