import {randomUuid} from '@/model/device/randomUuid'
import {openUpgradePrompt} from '@/model/device/upgradePromptAtoms'
import {storeDeletedRoles} from '@/model/roles/deletedRolesAtom'
import {functionsClient, httpsCallable} from '../firebaseClients'
import {untilRequestsReleased} from '../deferredRequests'
import {functionsContext} from './functionsDependencies'
import {retryLostResponse} from './lostResponses'
import {isOutdated} from './refusals'

export type CallableOptions = {
  /** The caller tells the user that the app is outdated. By default, the upgrade prompt opens. */
  reportsOutdated?: boolean
  /** milliseconds, including the retry */
  timeout?: number
}
export type CallablePayload = Record<string, unknown>

/** An error of the Functions client, with the code and message that the back end sent. */
export class CallableError extends Error {
  readonly code: string
  readonly details: unknown

  constructor(cause: unknown) {
    const {code, details, message}: {code?: unknown; details?: unknown; message?: unknown} =
      Object(cause)
    // The web SDK puts "functions/" before the code and the HTTP status after the message.
    super(String(message ?? '').replace(/ ?\[\d+\]$/, ''), {cause})
    this.name = 'CallableError'
    const name = String(code ?? 'unknown').replace(/^functions\//, '')
    // If a proxy answers instead of the function, iOS only has the HTTP status, and reports "NOT FOUND" for 404.
    const isFromProxy = this.message === name.replaceAll('-', ' ').toUpperCase()
    this.code = isFromProxy ? 'unavailable' : name
    this.details = details
  }
}

const functions = {
  httpsCallable:
    <Result = unknown>(name: string, options?: CallableOptions) =>
    async (payload?: CallablePayload): Promise<{data: Result}> => {
      await untilRequestsReleased()
      // The back end runs a request id only once, so calls that change data can be retried.
      const isReading = name === 'api-fetch' || payload?.warmUp === true
      const context = {...functionsContext(), ...(!isReading && {requestId: randomUuid()})}
      const send = async (timeout = options?.timeout) => {
        // React Native Firebase modifies the options that it receives.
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
        // Queries and warm-ups don't follow a tap, so they only open the upgrade prompt occasionally.
        const isTapped = name !== 'api-fetch' && !payload?.warmUp
        if (isOutdated(failure) && !options?.reportsOutdated) openUpgradePrompt(isTapped)
        if (failure instanceof CallableError) storeDeletedRoles(failure.details)
        throw failure
      }
    },
}

/** The Functions client. Its errors don't reach the global error handler. */
export const FirebaseFunctions = () => functions
