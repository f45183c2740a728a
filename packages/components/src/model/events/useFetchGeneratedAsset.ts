import {skipToken, useQuery, useQueryClient} from '@tanstack/react-query'
import {useState} from 'react'
import {AnalyticsEvent, type AnalyticsEventName} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {SECOND} from '@/model/time/durations'
import type {CheckInMilestoneVariant} from './milestones/CheckInMilestoneVariant'

/** An image that the back end generates: a milestone card, or one made from a photo of an event. */
export type GeneratedAssetRequest =
  | {
      albumId: string
      eventId: string
      mediaId: string
      mediaSource: 'MediaAlbum'
      type: 'PostEventPhoto'
    }
  | {
      eventId: string
      mediaId: string
      mediaSource: 'ChatMessage'
      messageId: string
      type: 'PostEventPhoto'
    }
  | {eventId: string; type: 'CheckInMilestone'; variant: CheckInMilestoneVariant}

type GeneratedAsset = {rawAsset?: {base64Str?: string; contentType?: string}}

export const resolveGeneratedAssetQueryKey = (request: GeneratedAssetRequest) => {
  switch (request.type) {
    case 'CheckInMilestone':
      return ['GeneratedPhoto', request.type, request.eventId]
    case 'PostEventPhoto':
      return ['GeneratedPhoto', request.type, request.mediaId]
    default:
      return ['GeneratedPhoto']
  }
}

const noKey: string[] = []

/** Requests generated images, and returns the state of the last request. */
export const useFetchGeneratedAsset = ({
  logContext: context,
  timeoutMs = 15 * SECOND,
}: {
  logContext: string
  timeoutMs?: number
}) => {
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const [observedKey, setObservedKey] = useState(noKey)
  const query = useQuery<GeneratedAsset, FirebaseFunctionsError>({
    queryFn: skipToken,
    queryKey: observedKey,
  })
  const {base64Str, contentType} = query.data?.rawAsset ?? {}

  /** A canceled request is neither logged nor shown. */
  const cancelGeneratedAsset = ({
    params,
  }: {
    params: GeneratedAssetRequest
    reason: 'component-unmount' | 'refetch'
  }) => {
    const queryKey = resolveGeneratedAssetQueryKey(params)
    if (queryClient.getQueryState(queryKey)?.fetchStatus === 'fetching') {
      void queryClient.cancelQueries({exact: true, queryKey})
    }
  }

  const generate = async (request: GeneratedAssetRequest, signal: AbortSignal) => {
    const startedAt = Date.now()
    const report = (event: AnalyticsEventName, details = {}) => {
      if (signal.aborted) return
      const timeToComplete = Date.now() - startedAt
      logger.logEvent(event, {...details, ...request, context, timeToComplete})
    }
    try {
      const {data} = await FirebaseFunctionsCallable<GeneratedAsset | null>({
        logger,
        name: 'api-create',
        options: {timeout: timeoutMs},
        payload: {payload: {...request}, type: 'generatedAsset'},
      })
      if (!data?.rawAsset?.base64Str) {
        throw new Error('Invalid response - no image data present')
      }
      report(AnalyticsEvent.Media_GenerateContent_Success)
      return data
    } catch (error) {
      const {code, message} = new FirebaseFunctionsError(Object(error))
      report(AnalyticsEvent.Media_GenerateContent_Error, {code, message})
      throw error
    }
  }

  return {
    cancelGeneratedAsset,
    fetchGeneratedAsset: (request: GeneratedAssetRequest) => {
      cancelGeneratedAsset({params: request, reason: 'refetch'})
      logger.logEvent(AnalyticsEvent.Media_GenerateContent_Started, {...request, context})
      const queryKey = resolveGeneratedAssetQueryKey(request)
      setObservedKey(queryKey)
      // The placeholder shows the error, and the user can retry.
      return queryClient.fetchQuery<GeneratedAsset, FirebaseFunctionsError>({
        networkMode: 'always',
        queryFn: ({signal}) => generate(request, signal),
        queryKey,
        retry: false,
      })
    },
    lastGeneratedAssetQuery: query,
    /** as a data URL */
    lastGeneratedAssetUri:
      query.isSuccess && base64Str ? `data:${contentType};base64,${base64Str}` : undefined,
  }
}
