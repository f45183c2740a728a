import {QueryClient} from '@tanstack/react-query'
import {getErrorCode} from '../getErrorCode'

const retries = 3

/** What the back end says no to; it would say so again. */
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

/** Every query states its own lifetime and staleness. */
export const createQueryClient = () =>
  new QueryClient({
    defaultOptions: {
      // Offline a change fails at once, and is told, instead of happening hours later.
      mutations: {networkMode: 'always'},
      queries: {retry: (failures, error) => failures < retries && !isRefusal(error)},
    },
  })

/** At sign-out: the next person must see, and send, nothing of the last one's. */
export const clearQueryCache = (client: QueryClient) => client.clear()
