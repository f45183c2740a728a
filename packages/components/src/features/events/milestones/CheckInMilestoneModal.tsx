import Download from 'lucide-react-native/icons/download'
import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {type HostInstance, Image, ScrollView, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {InstagramIcon} from '../../../ui/icons/InstagramIcon'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ViewStyles} from '../../../ui/look/viewStyles'
import {NativeModal} from '../../../ui/overlays/NativeModal'
import {useSnackbarDispatch} from '../../../ui/overlays/SnackbarContext'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {IncrementUserImpression} from '../../analytics/counters'
import {useLoggingService} from '../../analytics/LoggingContext'
import {selectActiveUserProfilePhotoUri} from '../../auth/userSettingsSelectors'
import {useImageDownloader} from '../../media/download/ImageDownloaderContext'
import {MimeTypeForDataUrl} from '../../media/mimeTypes'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {useAppDispatch} from '../../store/useAppDispatch'
import {EventTexts} from '../englishTexts'
import {ImagePlaceholder} from '../sharing/ImagePlaceholder'
import {useFetchGeneratedAsset} from '../sharing/useFetchGeneratedAsset'
import {useInstagramShare} from '../sharing/useInstagramShare'
import {type CheckInMilestone, milestoneImpressionKey} from './checkInMilestones'

type CheckInMilestoneModalProps = Pick<CheckInMilestone, 'eventId' | 'variant'> & {
  onDismiss: () => void
  visible: boolean
}

/** Shows a member the card of their milestone, to keep or to share. */
export function CheckInMilestoneModal(props: CheckInMilestoneModalProps) {
  const {eventId, onDismiss, variant, visible} = props
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const dispatchSnackbar = useSnackbarDispatch()
  const logger = useLoggingService()
  const hasPhoto = useSelector(selectActiveUserProfilePhotoUri) !== ''

  const countVisit = useEffectEvent(() => {
    logger.logEvent(AnalyticsEvent.CheckInMilestone_Impression, {
      eventId,
      userHasProfilePhotoUri: hasPhoto,
      variant,
    })
    void dispatch(IncrementUserImpression(milestoneImpressionKey({eventId, variant})))
  })
  useEffect(() => {
    if (visible) countVisit()
  }, [eventId, hasPhoto, variant, visible])

  const postpone = () => {
    logger.logEvent(AnalyticsEvent.CheckInMilestoneShare_Dismissed, {eventId, variant})
    dispatchSnackbar({type: 'clear'})
    onDismiss()
  }
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={hasPhoto ? undefined : t('shared:addYourPhoto')}
      visible={visible}
    >
      <ScrollView contentContainerStyle={styles.content}>
        {hasPhoto ? <MilestoneCard {...props} /> : <PhotoIsMissing onDismiss={onDismiss} />}
        <NewZorviButton
          label={t('shared:notNow')}
          mode="text"
          onPress={postpone}
          size="small"
          style={styles.centred}
        />
      </ScrollView>
    </NativeModal>
  )
}

function PhotoIsMissing({onDismiss}: {onDismiss: () => void}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return (
    <>
      <ZorviTypography>
        {t('groupSettings:checkInMilestone.needsProfilePicCallout')}
      </ZorviTypography>
      <NewZorviButton
        label={t('shared:goToUserSettings')}
        onPress={() => {
          onDismiss()
          logger.logEvent(AnalyticsEvent.Media_GenerateContent_ToUserSettings)
          navigation.goToMyAccountScreen()
        }}
        size="large"
      />
    </>
  )
}

function MilestoneCard({eventId, variant, visible}: CheckInMilestoneModalProps) {
  const {t} = useTranslation()
  const {
    cancelGeneratedAsset,
    fetchGeneratedAsset,
    lastGeneratedAssetQuery,
    lastGeneratedAssetUri,
  } = useFetchGeneratedAsset({logContext: 'CheckInMilestoneModal'})
  const {error, isError, isFetching} = lastGeneratedAssetQuery
  const isShown = !isError && !isFetching && !!lastGeneratedAssetUri

  const request = {eventId, type: 'CheckInMilestone', variant} as const
  const fetchCard = useEffectEvent(() => {
    // The placeholder tells of a failure.
    fetchGeneratedAsset(request).catch(() => undefined)
  })
  const cancelCard = useEffectEvent(() =>
    cancelGeneratedAsset({params: request, reason: 'component-unmount'}),
  )
  useEffect(() => {
    if (!visible) return undefined
    fetchCard()
    return () => cancelCard()
  }, [eventId, variant, visible])

  return (
    <>
      {isShown ? (
        <Image
          accessibilityLabel={t('groupSettings:checkInMilestone.label')}
          resizeMode="contain"
          source={{uri: lastGeneratedAssetUri}}
          style={styles.card}
        />
      ) : (
        <ImagePlaceholder
          label={
            isError
              ? t('events:shareEventContentError', {code: error.code ?? 'unknown'})
              : t('shared:generatingYourPhoto')
          }
          style={styles.card}
          variant={isError ? 'error' : 'loading'}
        />
      )}
      <ZorviTypography align="center" role="heading" variant="title2-semibold">
        {t('groupSettings:checkInMilestone.label')}
      </ZorviTypography>
      <ZorviTypography align="center">
        {t('groupSettings:checkInMilestone.modalBody')}
      </ZorviTypography>
      <CardActions cardUri={isShown ? lastGeneratedAssetUri : ''} variant={variant} />
    </>
  )
}

function CardActions({cardUri, variant}: {cardUri: string; variant: string}) {
  const {t} = useTranslation()
  const dispatchSnackbar = useSnackbarDispatch()
  const downloader = useImageDownloader()
  const logger = useLoggingService()
  const {onShareInstagramStory} = useInstagramShare()
  const [isSaving, setIsSaving] = useState(false)
  const anchorRef = useRef<HostInstance>(null)
  const type = `CheckInMilestone:${variant}`
  const contentType = MimeTypeForDataUrl(cardUri)

  const save = async () => {
    setIsSaving(true)
    logger.logEvent(AnalyticsEvent.IMAGE_DOWNLOAD, {type})
    const saved = await downloader.download(cardUri, contentType)
    if (!saved) logger.logEvent(AnalyticsEvent.IMAGE_DOWNLOAD_ERROR, {type})
    dispatchSnackbar({
      payload: saved
        ? {anchorRef, text: t('shared:photoSaved')}
        : {
            anchorRef,
            header: t('shared:downloadFailed'),
            text: t('shared:errorCheckInternetConnection'),
            variant: 'danger',
          },
      type: 'show',
    })
    setIsSaving(false)
  }

  const share = async () => {
    logger.logEvent(AnalyticsEvent.Media_GenerateContent_Shared, {
      target: 'instagram-stories',
      type,
    })
    const options = {skipAddingToMedia: true}
    const file = await downloader.download(cardUri, contentType, undefined, undefined, options)
    if (!file) return
    try {
      const image = {imageUri: file.localUri, type: 'localUri'} as const
      await onShareInstagramStory('image-vertical', image)
    } catch {
      const payload = {anchorRef, text: EventTexts.storiesNeedPhone}
      dispatchSnackbar({payload, type: 'show'})
    }
    downloader
      .deleteDownload(file.localUri)
      .catch(error => logger.logError(error, 'Failed to cleanup PostEventPhoto'))
  }

  return (
    <View ref={anchorRef} style={styles.actions}>
      <NewZorviButton
        busy={isSaving}
        disabled={isSaving || !cardUri}
        IconLeft={Download}
        label={t('shared:save')}
        mode="outlined"
        onPress={() => void save()}
        size="large"
        style={styles.action}
      />
      <NewZorviButton
        disabled={!cardUri}
        IconLeft={InstagramIcon}
        label={t('shared:stories')}
        onPress={() => void share()}
        size="large"
        style={styles.action}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  action: {flex: 1},
  actions: {...ViewStyles.Row, gap: StyleConstants.SPACING},
  card: {
    alignSelf: 'center',
    aspectRatio: 9 / 16,
    borderColor: NewPalette.grey[100],
    borderWidth: 1,
    height: 500,
    width: undefined,
  },
  centred: {alignSelf: 'center'},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
