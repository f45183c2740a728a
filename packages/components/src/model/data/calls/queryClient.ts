import {QueryClient} from '@tanstack/react-query'
import {getErrorCode} from '../getErrorCode'

const retries = 3

/** Errors that a retry can't fix. */
const refusals = new Set([
  'already-exists',
  'failed-precondition',
  'invalid-argument',
  'not-found',
  'out-of-range',
  'permission-denied',
  'unauthenticated',
  'unimplemented',
  'upgrade-required',
])

const isRefusal = (error: Error) => refusals.has(getErrorCode(error).replace('database/', ''))

/** Each query sets its own `gcTime` and `staleTime`. */
export const createQueryClient = () =>
  new QueryClient({
    defaultOptions: {
      // Offline, a mutation fails immediately instead of being sent hours later.
      mutations: {networkMode: 'always'},
      queries: {retry: (failures, error) => failures < retries && !isRefusal(error)},
    },
  })

/** Call it at sign-out: the next user must not see or send the previous user's data. */
export const clearQueryCache = (client: QueryClient) => client.clear()
