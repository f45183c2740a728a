import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Sparkles from 'lucide-react-native/icons/sparkles'
import {useContext, useEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {PureEditableImage} from '@/features/media/editableImage/EditableImage'
import {EditableImageState} from '@/features/media/editableImage/EditableImageState'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {getErrorCode} from '@/model/data/getErrorCode'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useAssetUploader} from '@/model/media/upload/useAssetUploader'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {localizeServiceMessage} from '@/translations/localizeServiceMessage'
import {useNewBadgeVisibility} from '@/ui/badges/useNewBadgeVisibility'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {isValidEventTitle} from '../eventForm'
import {ConfirmCoverPhotoPromptModal} from './ConfirmCoverPhotoPromptModal'
import {EditEventImageCta} from './EditEventImageCta'
import type {PendingCover} from './usePendingCover'
import {isCancellation, useGenerateAiImageQuery} from './useGenerateAiImageQuery'

/** Logged to analytics when the event is saved. */
export type ImageSrcType = 'none' | 'other' | 'unchanged' | 'zorvi-ai'

type EventCoverProps = {
  eventId: string
  image: string
  onChange: (image: string) => void
  onSource: (source: ImageSrcType) => void
  onPendingCover: (pendingCover: PendingCover) => void
}

const {IDLE, UPLOADING} = EditableImageState

/** The event's cover: an uploaded photo or an AI-generated image. */
export function EventCover(props: EventCoverProps) {
  const {eventId, image, onChange, onSource, onPendingCover} = props
  const {communityId} = useContext(CommunityContext)
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  const [state, setState] = useState<EditableImageState>(IDLE)
  const [isPromptOpen, showPrompt, closePrompt] = useZorviDialogState()
  const [prompt, setPrompt] = useState('')
  const folder = communityId ? `communities/${communityId}` : `users/${userId}`
  const storagePath = `${folder}/events`
  const {cancel, generate, isGenerating, label} = useGeneratedCover({
    ...props,
    setState,
    storagePath,
  })

  const isAiNew = useNewBadgeVisibility({
    maxInteractions: 1,
    userInteractionId: AnalyticsEvent.EditableImage_GenerateWithAi,
  })
  useEffect(() => {
    if (isAiNew) logger.logEvent(AnalyticsEvent.Event_GenerateAiCover_BadgeImpression)
  }, [isAiNew, logger])

  const openPrompt = () => {
    showPrompt()
    void dispatch(IncrementUserInteraction(AnalyticsEvent.EditableImage_GenerateWithAi))
  }
  return (
    <>
      <PureEditableImage
        aspectRatio={1}
        callToAction={
          <EditEventImageCta aiBadgeVisible={isAiNew && communityId !== ''} imageUri={image} />
        }
        callToActionVisible
        cropShape="square"
        enableAlbumPhotos={communityId !== ''}
        iconSize={24}
        imageUri={image}
        loadingLabel={label}
        // The height of the event's flyers, which it fills.
        longestSide={1920}
        onCancel={isGenerating ? () => cancel('user-requested') : undefined}
        onGenerateAiImage={communityId ? openPrompt : undefined}
        onRemove={() => {
          onSource('none')
          onChange('')
        }}
        onUploadComplete={(_, result) => {
          if (result.success) onChange(result.downloadUrl)
        }}
        onUploadStart={(_, upload) => {
          cancel('alt-image-uploaded')
          onSource('other')
          onPendingCover(upload)
        }}
        recordId={eventId}
        setState={setState}
        state={state}
        storagePath={storagePath}
        testID={TestId.EditEvent_Image}
      />
      <ConfirmCoverPhotoPromptModal
        onDismiss={closePrompt}
        onSubmit={request => {
          closePrompt()
          void generate(request)
        }}
        prompt={prompt}
        setPrompt={setPrompt}
        validate={isValidEventTitle}
        visible={isPromptOpen}
      />
    </>
  )
}

type GeneratedCoverInput = EventCoverProps & {
  setState: (state: EditableImageState) => void
  storagePath: string
}

const useGeneratedCover = (input: GeneratedCoverInput) => {
  const {onChange, onSource, onPendingCover, setState, storagePath} = input
  const clearSnackbars = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {cancelAiGeneration, generateAiImage} = useGenerateAiImageQuery()
  const upload = useAssetUploader({
    onUploadStart: (_, running) => onPendingCover(running),
    storagePath,
  })
  const [isGenerating, setIsGenerating] = useState(false)
  // If the call itself failed, the error's message is only its code.
  const describeError = (error: unknown) => {
    const genericText = t('shared:tryAgainOrContactSupport')
    return error instanceof Error && error.message !== getErrorCode(error)
      ? localizeServiceMessage(error.message, genericText)
      : genericText
  }
  /** Number of the latest request. A canceled or replaced request must not change the cover. */
  const latestRequest = useRef(0)

  const cancel = (reason: 'alt-image-uploaded' | 'user-requested') => {
    latestRequest.current += 1
    void cancelAiGeneration({reason})
    setIsGenerating(false)
    if (reason === 'alt-image-uploaded') return
    onSource('none')
    onPendingCover(null)
    setState(IDLE)
  }

  const generate = async (request: {prompt: string}) => {
    latestRequest.current += 1
    const requestNumber = latestRequest.current
    const isCurrent = () => requestNumber === latestRequest.current
    clearSnackbars({type: 'clear'})
    setIsGenerating(true)
    setState(UPLOADING)
    onSource('zorvi-ai')
    onPendingCover('generating')
    try {
      const {dataUrl, height, width} = await generateAiImage(request)
      if (!isCurrent()) return
      const result = await upload({fileName: '', height, localUri: dataUrl, width})
      if (!isCurrent()) return
      if (!result.success) throw new Error(t('shared:uploadError'))
      onChange(result.downloadUrl)
      showSnackbar({
        Icon: Sparkles,
        text: t('events:toast.coverGenerationSuccess'),
        variant: 'dark',
      })
    } catch (error) {
      if (!isCurrent() || isCancellation(error)) return
      onSource('none')
      onPendingCover(null)
      showSnackbar({
        Icon: CircleAlert,
        header: t('events:toast.coverGenerationFailed'),
        text: describeError(error),
        variant: 'danger',
      })
    }
    setState(IDLE)
    setIsGenerating(false)
  }
  return {
    cancel,
    generate,
    isGenerating,
    label: isGenerating ? t('events:imageGenerationLoadingLabel') : undefined,
  }
}
