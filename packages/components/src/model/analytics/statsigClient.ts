import type {OpenStatsig} from './serviceClients'
import {openStatsigSink} from './sinks'

export const openStatsig: OpenStatsig = async settings => openStatsigSink(settings)
