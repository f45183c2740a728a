/*
 * Opens the sink with any settings and doesn't load a Statsig library.
 */
import type {OpenStatsig} from '../services/serviceClients'
import {openStatsigSink} from '../services/sinks'

export const openStatsig: OpenStatsig = async settings => openStatsigSink(settings)
