import {CancelledError, useQueryClient} from '@tanstack/react-query'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {FirebaseFunctionsError} from '@/model/data/calls/FirebaseFunctionsError'
import {type GeneratedImageAnswer, readGeneratedImage} from '@/model/media/generatedImage'

/** The payload of the callable `api-create`. */
type GeneratedImageRequest = {
  payload: {prompt: string; type: 'event-cover-with-custom-prompt'}
  type: 'generatedImage'
}

export type GeneratedCoverImage = {dataUrl: string; height: number; width: number}

type CancelReason = 'alt-image-uploaded' | 'refetch' | 'user-requested'

// Shared by all editors: only one image is generated at a time.
const queryKey = ['EditEvent', 'GenerateAiImage'] as const

export const isCancellation = (error: unknown) => error instanceof CancelledError

/** Generates a cover image from the user's prompt. */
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
    const {data} = await FirebaseFunctionsCallable<GeneratedImageAnswer>({
      logger,
      name: 'api-create',
      options: {timeout: timeoutMs},
      payload,
    })
    return readGeneratedImage(data)
  }

  const generateAiImage = async ({prompt}: {prompt: string}) => {
    await cancelAiGeneration({reason: 'refetch'})
    logger.logEvent(AnalyticsEvent.Event_GenerateAiCover_Start)
    const startedAt = Date.now()
    try {
      const image = await client.fetchQuery({
        // The result is a data URL of several megabytes that is used only once.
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
