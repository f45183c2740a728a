import type {OpenMixpanel} from './serviceClients'
import {openMixpanelSink} from './sinks'

/** On the web, events only go to the local back end, in development and tests. */
export const openMixpanel: OpenMixpanel = async () => openMixpanelSink()
