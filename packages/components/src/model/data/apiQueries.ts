import {
  useMutation,
  type UseMutationOptions,
  useQuery,
  type UseQueryOptions,
} from '@tanstack/react-query'
import {useLoggingService} from '../analytics/LoggingContext'
import {FirebaseFunctionsCallable} from './FirebaseFunctionsCallable'
import type {FirebaseFunctionsError} from './FirebaseFunctionsError'

/** `type` names the kind of record; the other fields are what that kind needs. */
export type ApiRequestPayload = {type: string; [field: string]: unknown}

type QueryOptions<Data, Selected> = Omit<
  UseQueryOptions<Data | null, FirebaseFunctionsError, Selected>,
  'queryFn'
>
type MutationOptions<Result, Payload, Context> = Omit<
  UseMutationOptions<Result | null, FirebaseFunctionsError, Payload, Context>,
  'mutationFn'
>

/** What the back end answers, null for nothing. */
export const useApiFetchQuery = <Data, Selected = Data | null>(
  payload: ApiRequestPayload,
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

const useApiMutation = <Result, Payload extends ApiRequestPayload, Context>(
  name: 'api-create' | 'api-remove' | 'api-update',
  options?: MutationOptions<Result, Payload, Context>,
) => {
  const logger = useLoggingService()
  return useMutation({
    ...options,
    mutationFn: async (payload: Payload) => {
      const {data} = await FirebaseFunctionsCallable<Result>({logger, name, payload})
      return data ?? null
    },
  })
}

export const useApiCreateMutation = <
  Result = unknown,
  Payload extends ApiRequestPayload = ApiRequestPayload,
  Context = unknown,
>(
  options?: MutationOptions<Result, Payload, Context>,
) => useApiMutation('api-create', options)

export const useApiUpdateMutation = <
  Result = unknown,
  Payload extends ApiRequestPayload = ApiRequestPayload,
  Context = unknown,
>(
  options?: MutationOptions<Result, Payload, Context>,
) => useApiMutation('api-update', options)

export const useApiRemoveMutation = <
  Result = unknown,
  Payload extends ApiRequestPayload = ApiRequestPayload,
  Context = unknown,
>(
  options?: MutationOptions<Result, Payload, Context>,
) => useApiMutation('api-remove', options)
