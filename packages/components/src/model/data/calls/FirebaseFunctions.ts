import {openUpgradePrompt} from '@/model/device/upgradePromptAtoms'
import {noteGoneRoles} from '@/model/roles/goneRolesAtom'
import {functionsClient, httpsCallable} from '../firebaseClients'
import {untilReleased} from '../listenerHold'
import {functionsContext} from './functionsDependencies'
import {isOutdated} from './refusals'

export type CallableOptions = {
  /** milliseconds */
  timeout?: number
}
export type CallablePayload = Record<string, unknown>

/** The client's own failure, with the back end's bare code and message. */
export class CallableError extends Error {
  readonly code: string
  readonly details: unknown

  constructor(cause: unknown) {
    const {code, details, message}: {code?: unknown; details?: unknown; message?: unknown} =
      Object(cause)
    // The browser's client puts its name before the code and the HTTP status behind the message.
    super(String(message ?? '').replace(/ ?\[\d+\]$/, ''), {cause})
    this.name = 'CallableError'
    this.code = String(code ?? 'unknown').replace(/^functions\//, '')
    this.details = details
  }
}

const functions = {
  httpsCallable:
    <Result = unknown>(name: string, options?: CallableOptions) =>
    async (payload?: CallablePayload): Promise<{data: Result}> => {
      await untilReleased()
      const context = functionsContext()
      // The phones' client changes the options it is given.
      const call = httpsCallable<CallablePayload, Result>(functionsClient(), name, {...options})
      try {
        const {data} = await call(context ? {...payload, __context: {...context}} : {...payload})
        return {data}
      } catch (error) {
        const failure = new CallableError(error)
        // What screens fetch and wake by themselves nobody has tapped.
        const isTapped = name !== 'api-fetch' && !payload?.warmUp
        if (isOutdated(failure)) openUpgradePrompt(isTapped)
        noteGoneRoles(failure.details)
        throw failure
      }
    },
}

/** The functions client. Its failures reach no global handler. */
export const FirebaseFunctions = () => functions
