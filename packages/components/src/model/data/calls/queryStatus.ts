import type {UseQueryResult} from '@tanstack/react-query'

/**
 * Whether the first result is still to come, including while the query is paused offline. React Query's
 * `isLoading` is false for a paused query.
 */
export const isLoadingOrPaused = ({
  fetchStatus,
  isPending,
}: Pick<UseQueryResult, 'fetchStatus' | 'isPending'>) => isPending && fetchStatus !== 'idle'

/**
 * Whether a screen can render: the query has finished, or is paused offline and the screen shows stored data.
 * A failed query stays settled while it is fetched again: a screen that unmounts meanwhile would start the
 * next fetch whenever it mounts, without end.
 */
export const isSettled = ({
  fetchStatus,
  isFetched,
  isPending,
}: Pick<UseQueryResult, 'fetchStatus' | 'isFetched' | 'isPending'>) =>
  !isPending || isFetched || fetchStatus === 'paused'
