// Declares the flags first: experiments can only set declared flags.
import './ExperimentFlags'
import type {ExperimentDefinition} from './experimentDefinition'

export const ExperimentConfig: readonly ExperimentDefinition[] = []
