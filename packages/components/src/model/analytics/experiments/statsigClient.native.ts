/*
 * Opens the Statsig client from the Expo bindings, or the sink if there is no key. The client
 * starts without a user id; the caller sets it through `switchUser`.
 */
import type {OpenStatsig} from '../services/serviceClients'
import {openStatsigSink} from '../services/sinks'

export const openStatsig: OpenStatsig = async settings => {
  const {environmentTier, loggingIntervalMs, sdkKey} = settings
  if (!sdkKey) return openStatsigSink(settings)
  // The import comes after the check, so the library isn't loaded without a key.
  const {LogLevel, StatsigClientExpo, Storage} = await import('@statsig/expo-bindings')
  const client = new StatsigClientExpo(
    sdkKey,
    {userID: ''},
    {environment: {tier: environmentTier}, logLevel: LogLevel.Warn, loggingIntervalMs},
  )
  // `initializeSync` reads the values cached on the device, which must be loaded first.
  await Storage.isReadyResolver()
  client.initializeSync()
  return {
    switchUser: userId => {
      client.updateUserSync({userID: userId})
    },
  }
}
