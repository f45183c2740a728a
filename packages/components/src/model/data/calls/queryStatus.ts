import type {UseQueryResult} from '@tanstack/react-query'

/**
 * Whether a query's first answer is still to come. Without a connection it rests, which is no answer
 * either: it goes on by itself when the connection is back.
 */
export const isLoadingOrPaused = ({
  fetchStatus,
  isPending,
}: Pick<UseQueryResult, 'fetchStatus' | 'isPending'>) => isPending && fetchStatus !== 'idle'

/**
 * Whether what depends on a query can be drawn for good: it has answered, or can't without a
 * connection. Then the screen shows what the device knows. A refusal is an answer too, also while it
 * is asked for again: whoever took the screen away for that would have it ask without end.
 */
export const isSettled = ({
  fetchStatus,
  isFetched,
  isPending,
}: Pick<UseQueryResult, 'fetchStatus' | 'isFetched' | 'isPending'>) =>
  !isPending || isFetched || fetchStatus === 'paused'
