import {useEffect} from 'react'
import {CodeVersion, CodeVersionSha} from '@/config/CodeVersion'
import {Experiments} from './experiments/Experiments'
import type {AmplitudeLogger} from './services/AmplitudeLogger'
import type {MixpanelLogger} from './services/MixpanelLogger'
import type {SentryLogger} from './services/SentryLogger'
import type {LoggingInputs} from './useLoggingInputs'
import {useOneTimeTrackingParams} from './useOneTimeTrackingParams'

type SharedLogging = {
  /** The installation id; empty until it is known. */
  anonId: string
  authenticatedLogger: AmplitudeLogger
  communityLogger: AmplitudeLogger
  errorLogger: Pick<SentryLogger, 'setUser'>
  inputs: LoggingInputs
  mixpanelLogger: MixpanelLogger
}

/**
 * Keeps the loggers' identities and properties in sync with the app's state. Loggers accept user
 * properties only while they have a key, so the effects that set properties run after the one that
 * sets the key.
 */
export const useSharedLoggingProviders = ({
  anonId,
  authenticatedLogger,
  communityLogger,
  errorLogger,
  inputs,
  mixpanelLogger,
}: SharedLogging) => {
  const {communityId, communityIds, communityName, communityNames, experiments, userId} = inputs
  const {contactsEnabled, fullName, hasAboutMe, hasInterests, hasProfilePhoto} = inputs
  const {isAdmin, isAmbassador, locale, memberOrder, phoneNumberVerified} = inputs
  const {notificationPermissions, trackingParams} = inputs
  const isIdentified = inputs.authStateIsStable && anonId !== ''
  const isSignedIn = isIdentified && userId !== ''
  const isSignedOut = isIdentified && userId === ''

  useEffect(() => {
    authenticatedLogger.setSuperProperties({notificationPermissions})
  }, [authenticatedLogger, notificationPermissions])

  useEffect(() => {
    const state = Experiments.getState()
    return state.whenHealthy(() => {
      const diverted = state.getDivertedExperiments()
      authenticatedLogger.setSuperProperties(diverted)
      mixpanelLogger.setSuperProperties(diverted)
    })
  }, [authenticatedLogger, mixpanelLogger])

  useEffect(() => {
    const version = {otaUpdateVersion: CodeVersion, otaUpdateVersionSha: CodeVersionSha}
    authenticatedLogger.setSuperProperties(version)
    mixpanelLogger.setSuperProperties(version)
  }, [authenticatedLogger, mixpanelLogger])

  useEffect(() => {
    communityLogger.setLoggingKey(communityId)
    communityLogger.setUserProperties({communityName})
    authenticatedLogger.setSuperProperties({communityId, communityName})
    mixpanelLogger.setSuperProperties({communityId, communityName})
  }, [authenticatedLogger, communityId, communityLogger, communityName, mixpanelLogger])

  useEffect(() => {
    if (!isIdentified) return
    errorLogger.setUser(userId || anonId, !userId)
    authenticatedLogger.setLoggingKey(userId || null)
    mixpanelLogger.setLoggingKey(userId ? null : anonId)
    communityLogger.setSuperProperties({userId})
  }, [
    anonId,
    authenticatedLogger,
    communityLogger,
    errorLogger,
    isIdentified,
    mixpanelLogger,
    userId,
  ])

  useEffect(() => {
    if (isSignedIn && experiments) authenticatedLogger.setUserProperties(experiments)
  }, [authenticatedLogger, experiments, isSignedIn, userId])

  useEffect(() => {
    if (isSignedOut) mixpanelLogger.setUserProperties({locale})
    if (!isSignedIn) return
    authenticatedLogger.setUserProperties({
      contactsEnabled,
      fullName,
      hasAboutMe,
      hasInterests,
      hasProfilePhoto,
      locale,
      phoneNumberVerified,
    })
  }, [
    authenticatedLogger,
    contactsEnabled,
    fullName,
    hasAboutMe,
    hasInterests,
    hasProfilePhoto,
    isSignedIn,
    isSignedOut,
    locale,
    mixpanelLogger,
    phoneNumberVerified,
    userId,
  ])

  useEffect(() => {
    authenticatedLogger.setSuperProperties({memberOrder})
    communityLogger.setSuperProperties({memberOrder})
  }, [authenticatedLogger, communityLogger, memberOrder])

  useEffect(() => {
    authenticatedLogger.setSuperProperties({isAdmin, isAmbassador})
  }, [authenticatedLogger, isAdmin, isAmbassador])

  useEffect(() => {
    if (!isSignedIn || !communityIds || !communityNames) return
    authenticatedLogger.setUserProperties({communityIds, communityNames})
  }, [authenticatedLogger, communityIds, communityNames, isSignedIn, userId])

  useOneTimeTrackingParams({
    authenticatedLogger,
    isSignedIn,
    isSignedOut,
    mixpanelLogger,
    trackingParams,
  })
}
