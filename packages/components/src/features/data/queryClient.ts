import {QueryClient} from '@tanstack/react-query'

/** Every query states its own lifetime and staleness. */
export const createQueryClient = () => new QueryClient()

/** At sign-out: the next person must see, and send, nothing of the last one's. */
export const clearQueryCache = (client: QueryClient) => client.clear()
