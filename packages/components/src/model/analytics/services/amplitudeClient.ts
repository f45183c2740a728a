import type {OpenAmplitude} from './serviceClients'
import {openAmplitudeSink} from './sinks'

/** On the web, events only go to the local back end, in development and tests. */
export const openAmplitude: OpenAmplitude = async instanceName => openAmplitudeSink(instanceName)
