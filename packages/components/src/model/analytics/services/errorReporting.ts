import type {ComponentType} from 'react'
import type {EventProperties} from '../eventProperties'
import type {ErrorLevel, ErrorUser, NavigationContainerReference} from './serviceClients'
import {openErrorSink} from './sinks'

const sink = openErrorSink()

export const safeInitSentry = () => {}

export const safeWrapSentry = <Props extends Record<string, unknown>>(
  component: ComponentType<Props>,
): ComponentType<Props> => component

export const safeRegisterSentryNavigationContainer = (
  _container: NavigationContainerReference,
) => {}

export const reportError = (error: unknown, level: ErrorLevel, tags: EventProperties) => {
  sink?.reportError(error, level, tags)
}

export const setErrorUser = (user: ErrorUser) => {
  sink?.setUser(user)
}

/** Starts a performance span and returns a function that ends it. Does nothing on the web. */
export const startPerformanceSpan = (_name: string) => () => {}
