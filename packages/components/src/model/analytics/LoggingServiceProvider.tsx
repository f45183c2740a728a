import {type ReactNode, useEffect, useState} from 'react'
import {FirebaseUpdateFunctionsDependencies} from '@/model/data/calls/functionsDependencies'
import {FirebaseInstallations} from '@/model/data/FirebaseInstallations'
import {attachWhenReleased} from '@/model/data/listenerHold'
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

const TIME_TO_DRAW = 1000

function LoggingRules<State>({selectors}: {selectors: LoggingSelectors<State>}) {
  const [anonId, setAnonId] = useState('')
  const inputs = useLoggingInputs(selectors)
  const {authStateIsStable} = inputs

  useEffect(() => {
    // Without an id the loggers stay without an identity.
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
    // The first screen appears as soon as the sign-in state is known, and goes first.
    const timer = setTimeout(connectAnalytics, TIME_TO_DRAW)
    return () => clearTimeout(timer)
  }, [authStateIsStable])

  return null
}

/** The first screen goes first: what it logs waits for its identity. */
const useAreRulesDue = () => {
  const [areDue, setAreDue] = useState(false)
  useEffect(() => attachWhenReleased(() => setAreDue(true)), [])
  return areDue
}

type LoggingServiceProviderProps<State> = {children?: ReactNode; selectors: LoggingSelectors<State>}

export function LoggingServiceProvider<State>({
  children,
  selectors,
}: LoggingServiceProviderProps<State>) {
  const areRulesDue = useAreRulesDue()
  return (
    <LoggingContext.Provider value={AppLoggingService}>
      {areRulesDue && <LoggingRules selectors={selectors} />}
      {children}
    </LoggingContext.Provider>
  )
}
