import type {OpenMixpanel} from './serviceClients'
import {openMixpanelSink} from './sinks'

export const openMixpanel: OpenMixpanel = async () => openMixpanelSink()
