import type {OpenMixpanel} from './serviceClients'
import {openMixpanelSink} from './sinks'

/** The web has no Mixpanel SDK. Events only go to the local back end, in development and tests. */
export const openMixpanel: OpenMixpanel = async () => openMixpanelSink()
