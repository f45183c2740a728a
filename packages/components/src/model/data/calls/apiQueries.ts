import {
  useMutation,
  type UseMutationOptions,
  useQuery,
  type UseQueryOptions,
} from '@tanstack/react-query'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {RecordPayload, RecordRequest} from './callableNames'
import {FirebaseFunctionsCallable} from './FirebaseFunctionsCallable'
import type {FirebaseFunctionsError} from './FirebaseFunctionsError'

type QueryOptions<Data, Selected> = Omit<
  UseQueryOptions<Data | null, FirebaseFunctionsError, Selected>,
  'queryFn'
>
type MutationOptions<Result, Payload, Context> = Omit<
  UseMutationOptions<Result | null, FirebaseFunctionsError, Payload, Context>,
  'mutationFn'
>

/** The data is null if the back end returns nothing. */
export const useApiFetchQuery = <Data, Selected = Data | null>(
  payload: RecordPayload<'api-fetch'>,
  options: QueryOptions<Data, Selected>,
) => {
  const logger = useLoggingService()
  return useQuery({
    ...options,
    queryFn: async () => {
      const {data} = await FirebaseFunctionsCallable<Data>({logger, name: 'api-fetch', payload})
      return data ?? null
    },
  })
}

/** Fetches without the query cache. */
export const fetchLatest = async <Data>(payload: RecordPayload<'api-fetch'>) =>
  (await FirebaseFunctionsCallable<Data | null>({name: 'api-fetch', payload})).data

const useApiMutation = <
  Name extends 'api-create' | 'api-remove' | 'api-update',
  Result,
  Payload extends RecordPayload<Name>,
  Context,
>(
  name: Name,
  options?: MutationOptions<Result, Payload, Context>,
) => {
  const logger = useLoggingService()
  return useMutation({
    ...options,
    mutationFn: async (payload: Payload) => {
      const request: RecordRequest<Name> = {name, payload}
      const {data} = await FirebaseFunctionsCallable<Result>({
        logger,
        ...(request as RecordRequest),
      })
      return data ?? null
    },
  })
}

export const useApiCreateMutation = <
  Result = unknown,
  Payload extends RecordPayload<'api-create'> = RecordPayload<'api-create'>,
  Context = unknown,
>(
  options?: MutationOptions<Result, Payload, Context>,
) => useApiMutation('api-create', options)

export const useApiUpdateMutation = <
  Result = unknown,
  Payload extends RecordPayload<'api-update'> = RecordPayload<'api-update'>,
  Context = unknown,
>(
  options?: MutationOptions<Result, Payload, Context>,
) => useApiMutation('api-update', options)

export const useApiRemoveMutation = <
  Result = unknown,
  Payload extends RecordPayload<'api-remove'> = RecordPayload<'api-remove'>,
  Context = unknown,
>(
  options?: MutationOptions<Result, Payload, Context>,
) => useApiMutation('api-remove', options)
