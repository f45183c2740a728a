import {CancelledError, useQueryClient} from '@tanstack/react-query'
import {AnalyticsEvent} from '../../../model/analytics/AnalyticsEvent'
import {useLoggingService} from '../../../model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../../model/data/calls/FirebaseFunctionsCallable'
import {FirebaseFunctionsError} from '../../../model/data/calls/FirebaseFunctionsError'

/** The payload of "api-create". */
type GeneratedImageRequest = {
  payload: {prompt: string; type: 'event-cover-with-custom-prompt'}
  type: 'generatedImage'
}

type GeneratedImage = {b64_json?: string; height?: number; width?: number}

export type GeneratedCoverImage = {dataUrl: string; height: number; width: number}

type CancelReason = 'alt-image-uploaded' | 'refetch' | 'user-requested'

// Shared by all editors: one picture is drawn at a time.
const queryKey = ['EditEvent', 'GenerateAiImage'] as const

export const isCancellation = (error: unknown) => error instanceof CancelledError

/** Has a cover drawn from somebody's words. */
export const useGenerateAiImageQuery = ({timeoutMs = 30_000} = {}) => {
  const client = useQueryClient()
  const logger = useLoggingService()

  const cancelAiGeneration = async ({reason}: {reason: CancelReason}) => {
    if (client.isFetching({queryKey}) === 0) return
    logger.logEvent(AnalyticsEvent.Event_GenerateAiCover_CancelledInProgress, {reason})
    await client.cancelQueries({queryKey})
  }

  const fetchImage = async (prompt: string): Promise<GeneratedCoverImage> => {
    const payload: GeneratedImageRequest = {
      payload: {prompt, type: 'event-cover-with-custom-prompt'},
      type: 'generatedImage',
    }
    const {data} = await FirebaseFunctionsCallable<GeneratedImage[] | null>({
      logger,
      name: 'api-create',
      options: {timeout: timeoutMs},
      payload,
    })
    const {b64_json: picture, height = 0, width = 0} = data?.[0] ?? {}
    if (!picture) throw new Error('Image failed to generate')
    return {dataUrl: `data:image/png;base64,${picture}`, height, width}
  }

  const generateAiImage = async ({prompt}: {prompt: string}) => {
    await cancelAiGeneration({reason: 'refetch'})
    logger.logEvent(AnalyticsEvent.Event_GenerateAiCover_Start)
    const startedAt = Date.now()
    try {
      const image = await client.fetchQuery({
        // Megabytes of text, wanted once.
        gcTime: 0,
        networkMode: 'always',
        queryFn: () => fetchImage(prompt),
        queryKey,
        retry: false,
        staleTime: 0,
      })
      const timeToComplete = Date.now() - startedAt
      logger.logEvent(AnalyticsEvent.Event_GenerateAiCover_Success, {timeToComplete})
      return image
    } catch (error) {
      if (!isCancellation(error)) {
        logger.logEvent(AnalyticsEvent.Event_GenerateAiCover_Error, {
          code: error instanceof FirebaseFunctionsError ? error.code : undefined,
          message: error instanceof Error ? error.message : '',
          timeToComplete: Date.now() - startedAt,
        })
      }
      throw error
    }
  }
  return {cancelAiGeneration, generateAiImage}
}
