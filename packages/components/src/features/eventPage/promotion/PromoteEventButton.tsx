import FileImage from 'lucide-react-native/icons/file-image'
import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {InstagramShareModal} from './InstagramShareModal'

export const PromotionMediaStatus = {
  Disabled: 'disabled',
  Error: 'error',
  OK: 'ok',
  Pending: 'pending',
} as const

/** Opens the event's promotion media, or requests them if they haven't been generated. */
export function PromoteEventButton({disabled = false}: {disabled?: boolean}) {
  const logger = useLoggingService()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isSharing, share, close] = useZorviDialogState()
  const status = event?.promotionMediaStatus
  if (!event?.image || status === PromotionMediaStatus.Disabled) return null

  const isReady = status === PromotionMediaStatus.OK
  const requestMedia = () => {
    logger.logEvent(AnalyticsEvent.Instagram_AssetPending, {context: 'event'})
    setAlert([t('shared:hangTight'), t('events:storiesPending')])
    if (status === PromotionMediaStatus.Pending) return
    const communityId = (event.schemaVersion ?? 1) === 1 ? (event.communityId ?? '') : null
    FirebaseFunctionsCallable({
      logger,
      name: 'events-updateShareableImage',
      payload: {communityId, eventId},
    }).catch((error: unknown) => {
      logger.logError(error, 'asking for promotion media', {eventId})
      const key = refusalKey(error) ?? 'shared:tryAgainOrContactSupport'
      setAlert([t('shared:genericErrorShort'), t(key)])
    })
  }
  return (
    <>
      <ZorviIconButton
        Icon={FileImage}
        disabled={disabled}
        iconColor={isReady ? NewPalette.fg : NewPalette.grey[500]}
        label={t('events:flyer')}
        labelColor={isReady ? NewPalette.fg : NewPalette.grey[500]}
        onPress={isReady ? share : requestMedia}
        testID="instagram-button"
      />
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
      <InstagramShareModal
        context="event"
        coverUrl={event.image}
        imageMedia={event.promotionImage}
        onDismiss={close}
        title={t('events:postContent')}
        verticalImageMedia={event.promotionImageVertical}
        videoMedia={event.promotionVideo}
        visible={isSharing}
      />
    </>
  )
}
