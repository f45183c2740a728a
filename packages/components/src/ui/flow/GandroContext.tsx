import {createContext, type ReactNode, useLayoutEffect, useState, useSyncExternalStore} from 'react'
import {Keyboard} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {GandroColumn} from './GandroColumn'
import {type FlowPosition, StepFlow, unregisteredPosition} from './StepFlow'

export type GandroState = FlowPosition & {
  onBack: () => void
  onDismiss: (completed: boolean) => void
  /** Resolves to true when the flow is complete. */
  onNext: (data?: object, fromScreen?: string) => Promise<boolean>
  /** For `GandroContainer` only. */
  register: (columns: readonly GandroColumn[]) => void
  start: () => void
}

const nothing = () => {}

export const GandroContext = createContext<GandroState>({
  ...unregisteredPosition,
  onBack: nothing,
  onDismiss: nothing,
  onNext: async () => false,
  register: nothing,
  start: nothing,
})

export type GandroContextProviderProps = {
  children?: ReactNode
  /** Name of the flow in analytics events. */
  context: string
  /** Passed to the steps' `shouldShow`. */
  contextData?: object
  /** `resetFlow: false`: a dismissed flow keeps its steps and position. */
  dismissBehavior?: {resetFlow?: boolean}
  // Method syntax, so that a flow can narrow the type of `data`.
  onComplete?(data?: object): unknown
  onDismiss?: (completed: boolean) => void
  onError?: (error: unknown) => void
}

export function GandroContextProvider({
  children,
  context,
  contextData,
  dismissBehavior,
  onComplete,
  onDismiss,
  onError,
}: GandroContextProviderProps) {
  const logger = useLoggingService()
  const settings = {
    closeKeyboard: Keyboard.dismiss,
    context,
    contextData,
    logger,
    onComplete,
    onDismiss,
    onError,
    resetFlow: dismissBehavior?.resetFlow ?? true,
  }
  const [flow] = useState(() => new StepFlow(settings))
  useLayoutEffect(() => flow.updateSettings(settings))
  const position = useSyncExternalStore(flow.subscribe, flow.getPosition, flow.getPosition)

  const state: GandroState = {
    ...position,
    onBack: flow.back,
    onDismiss: flow.dismiss,
    onNext: flow.next,
    register: flow.register,
    start: flow.start,
  }
  return <GandroContext.Provider value={state}>{children}</GandroContext.Provider>
}
