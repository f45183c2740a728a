import {type ReactNode, useEffect, useState} from 'react'
import {FirebaseUpdateFunctionsDependencies} from '@/model/data/calls/functionsDependencies'
import {FirebaseInstallations} from '@/model/data/FirebaseInstallations'
import {runWhenReleased} from '@/model/data/deferredRequests'
import {
  AppLoggingService,
  AuthLogger,
  CommunityLogger,
  connectAnalytics,
  ErrorLogger,
  MixpanelLogger,
} from './AppLoggingService'
import {LoggingContext} from './LoggingContext'
import {type LoggingSelectors, useLoggingInputs} from './useLoggingInputs'
import {useSharedLoggingProviders} from './useSharedLoggingProviders'

const CLIENT_DELAY = 1000

function LoggerSetup<State>({selectors}: {selectors: LoggingSelectors<State>}) {
  const [anonId, setAnonId] = useState('')
  const inputs = useLoggingInputs(selectors)
  const {authStateIsStable} = inputs

  useEffect(() => {
    // If this fails, the loggers have no user identity, and only the group's events are sent.
    FirebaseInstallations.getId().then(setAnonId, () => undefined)
  }, [])

  useSharedLoggingProviders({
    anonId,
    authenticatedLogger: AuthLogger,
    communityLogger: CommunityLogger,
    errorLogger: ErrorLogger,
    inputs,
    mixpanelLogger: MixpanelLogger,
  })

  useEffect(() => {
    FirebaseUpdateFunctionsDependencies({logger: AppLoggingService})
  }, [])

  useEffect(() => {
    if (!authStateIsStable) return undefined
    // The first screen renders once the sign-in state is known. The clients load after it.
    const timer = setTimeout(connectAnalytics, CLIENT_DELAY)
    return () => clearTimeout(timer)
  }, [authStateIsStable])

  return null
}

/** Delays the logger setup until the first screen is drawn. Events are queued until then. */
const useIsFirstScreenDrawn = () => {
  const [isDrawn, setIsDrawn] = useState(false)
  useEffect(() => runWhenReleased(() => setIsDrawn(true)), [])
  return isDrawn
}

type LoggingServiceProviderProps<State> = {children?: ReactNode; selectors: LoggingSelectors<State>}

export function LoggingServiceProvider<State>({
  children,
  selectors,
}: LoggingServiceProviderProps<State>) {
  const isFirstScreenDrawn = useIsFirstScreenDrawn()
  return (
    <LoggingContext.Provider value={AppLoggingService}>
      {isFirstScreenDrawn && <LoggerSetup selectors={selectors} />}
      {children}
    </LoggingContext.Provider>
  )
}
