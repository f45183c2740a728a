import type {OpenAmplitude} from './serviceClients'
import {openAmplitudeSink} from './sinks'

export const openAmplitude: OpenAmplitude = async instanceName => openAmplitudeSink(instanceName)
