import {randomUuid} from '@/model/device/randomUuid'
import {openUpgradePrompt} from '@/model/device/upgradePromptAtoms'
import {noteGoneRoles} from '@/model/roles/goneRolesAtom'
import {functionsClient, httpsCallable} from '../firebaseClients'
import {untilRequestsReleased} from '../deferredRequests'
import {functionsContext} from './functionsDependencies'
import {retryLostResponse} from './lostResponses'
import {isOutdated} from './refusals'

export type CallableOptions = {
  /** milliseconds, for all tries together */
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
      await untilRequestsReleased()
      // What changes something has an id, by which the back end does it once, however often it is asked.
      const isReading = name === 'api-fetch' || payload?.warmUp === true
      const context = {...functionsContext(), ...(!isReading && {requestId: randomUuid()})}
      const send = async (timeout = options?.timeout) => {
        // The phones' client changes the options it is given.
        const limit = timeout === undefined ? {} : {timeout}
        const call = httpsCallable<CallablePayload, Result>(functionsClient(), name, limit)
        try {
          return await call({...payload, __context: {...context}})
        } catch (error) {
          throw new CallableError(error)
        }
      }
      try {
        const {data} = await (isReading ? send() : retryLostResponse(send, options?.timeout))
        return {data}
      } catch (failure) {
        // What screens fetch and wake by themselves nobody has tapped.
        const isTapped = name !== 'api-fetch' && !payload?.warmUp
        if (isOutdated(failure)) openUpgradePrompt(isTapped)
        if (failure instanceof CallableError) noteGoneRoles(failure.details)
        throw failure
      }
    },
}

/** The functions client. Its failures reach no global handler. */
export const FirebaseFunctions = () => functions
