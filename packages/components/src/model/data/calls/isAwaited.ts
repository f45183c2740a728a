import type {UseQueryResult} from '@tanstack/react-query'

/**
 * Whether a query's first answer is still to come. Without a connection it rests, which is no answer
 * either: it goes on by itself when the connection is back.
 */
export const isAwaited = ({
  fetchStatus,
  isPending,
}: Pick<UseQueryResult, 'fetchStatus' | 'isPending'>) => isPending && fetchStatus !== 'idle'

/**
 * Whether what depends on a query can be drawn for good: it has answered, or can't without a
 * connection. Then the screen shows what the device knows.
 */
export const isSettled = ({
  fetchStatus,
  isPending,
}: Pick<UseQueryResult, 'fetchStatus' | 'isPending'>) => !isPending || fetchStatus === 'paused'
