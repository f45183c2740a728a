/*
 * Presents a generated milestone image in a native modal, or asks for a profile photo first if the
 * user has none. While the modal is visible, the card requests its image, shows a placeholder
 * until the image is ready, and passes the URI on to the save and share actions. Hiding or
 * unmounting the card cancels the request. Visibility belongs to the parent, so the modal closes
 * only when `onDismiss` makes the parent change `visible`.
 */
import {useEffect, useEffectEvent} from 'react'
import {Image, ScrollView, StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {GeneratedAssetActions} from '@/features/media/stories/GeneratedAssetActions'
import {ImagePlaceholder} from '@/features/media/stories/ImagePlaceholder'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserImpression} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserProfilePhotoUri} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CheckInMilestone,
  milestoneImpressionKey,
} from '@/model/events/milestones/checkInMilestones'
import {useFetchGeneratedAsset} from '@/model/events/useFetchGeneratedAsset'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/**
 * `eventId` and `variant` together identify the card: they select the image to generate and form
 * the key of the impression count.
 */
type CheckInMilestoneModalProps = Pick<CheckInMilestone, 'eventId' | 'variant'> & {
  onDismiss: () => void
  visible: boolean
}

/** Shows the milestone card, which the member can save or share. */
export function CheckInMilestoneModal(props: CheckInMilestoneModalProps) {
  const {eventId, onDismiss, variant, visible} = props
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const dispatchSnackbar = useSnackbarDispatch()
  const logger = useLoggingService()
  // Chooses between the two bodies of the modal and is logged with the impression, so impressions
  // that only showed the photo request can be told apart.
  const hasPhoto = useSelector(selectActiveUserProfilePhotoUri) !== ''

  // Reads the latest props when called. The effect below lists the values whose change should
  // count again, while the logger and dispatch stay out of its dependencies.
  const countImpression = useEffectEvent(() => {
    logger.logEvent(AnalyticsEvent.CheckInMilestone_Impression, {
      eventId,
      userHasProfilePhotoUri: hasPhoto,
      variant,
    })
    // Counted per event and variant, unlike the analytics event above, which has one name for all
    // cards and carries these values as parameters.
    void dispatch(IncrementUserImpression(milestoneImpressionKey({eventId, variant})))
  })
  // Besides opening the modal, a change of card or of `hasPhoto` while it is visible counts as a
  // new impression. A user who adds a photo with the modal open is therefore logged twice, first
  // with false and then with true.
  useEffect(() => {
    if (visible) countImpression()
  }, [eventId, hasPhoto, variant, visible])

  // Handles the "not now" button. The snackbar is cleared before the parent hides the modal, so a
  // message raised while it was open doesn't outlast it.
  const dismiss = () => {
    logger.logEvent(AnalyticsEvent.CheckInMilestoneShare_Dismissed, {eventId, variant})
    dispatchSnackbar({type: 'clear'})
    onDismiss()
  }
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={hasPhoto ? undefined : t('shared:addYourPhoto')}
      closesWithScreen
      visible={visible}
    >
      <ScrollView contentContainerStyle={styles.content}>
        {hasPhoto ? <MilestoneCard {...props} /> : <MissingPhoto onDismiss={onDismiss} />}
        <NewZorviButton
          label={t('shared:notNow')}
          mode="text"
          onPress={dismiss}
          size="small"
          style={styles.centred}
        />
      </ScrollView>
    </NativeModal>
  )
}

/**
 * Takes the place of the card, so no image is requested for a user without a photo.
 */
function MissingPhoto({onDismiss}: {onDismiss: () => void}) {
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
          // Calls the parent's `onDismiss` directly, so leaving for the settings isn't logged as a
          // dismissal of the card. It runs before the navigation, so the parent is told to close
          // the modal first.
          onDismiss()
          logger.logEvent(AnalyticsEvent.Media_GenerateContent_ToUserSettings)
          navigation.goToMyAccountScreen()
        }}
        size="large"
      />
    </>
  )
}

/**
 * Mounted only when there is a photo. If the photo is added while the modal is visible, mounting
 * this component starts the request.
 */
function MilestoneCard({eventId, variant, visible}: CheckInMilestoneModalProps) {
  const {t} = useTranslation()
  const {
    cancelGeneratedAsset,
    fetchGeneratedAsset,
    lastGeneratedAssetQuery,
    lastGeneratedAssetUri,
  } = useFetchGeneratedAsset({logContext: 'CheckInMilestoneModal'})
  const {error, isError, isFetching} = lastGeneratedAssetQuery
  // A URI alone isn't enough: one from an earlier request may still be present during a new fetch
  // or after an error. With a URI and `isFetching` true, the loading placeholder is shown and the
  // actions below get an empty URI.
  const isShown = !isError && !isFetching && !!lastGeneratedAssetUri

  // The fetch and the cancellation use the same parameters, which is how the cancellation finds
  // its request.
  const request = {eventId, type: 'CheckInMilestone', variant} as const
  const fetchCard = useEffectEvent(() => {
    // The placeholder shows the error.
    fetchGeneratedAsset(request).catch(() => undefined)
  })
  const cancelCard = useEffectEvent(() =>
    cancelGeneratedAsset({params: request, reason: 'component-unmount'}),
  )
  // Nothing is requested while `visible` is false. The fetch starts when it becomes true, and
  // hiding the modal or unmounting the card runs the cleanup.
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
      <GeneratedAssetActions
        properties={{type: `CheckInMilestone:${variant}`}}
        storiesLabel={t('shared:stories')}
        uri={isShown ? lastGeneratedAssetUri : ''}
      />
    </>
  )
}

/**
 * The width follows from the height and the aspect ratio: 500 * 9 / 16 = 281.25. The image and its
 * placeholder share this style, so the layout doesn't jump when the image arrives.
 */
const styles = StyleSheet.create({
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
