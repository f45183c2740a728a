import type {OpenAmplitude} from './serviceClients'
import {openAmplitudeSink} from './sinks'

/** The web has no Amplitude SDK. Events only go to the local back end, in development and tests. */
export const openAmplitude: OpenAmplitude = async instanceName => openAmplitudeSink(instanceName)
