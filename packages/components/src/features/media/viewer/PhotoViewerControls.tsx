import Download from 'lucide-react-native/icons/download'
import {useEffect, useMemo, useRef, useState} from 'react'
import {Animated, type HostInstance, StyleSheet, View, useWindowDimensions} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {shortenedHumanReadableTime} from '@/model/chat/chatTimes'
import {isLocalAddress, type MediaRecord} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useToday} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {InstagramIcon} from '@/ui/icons/InstagramIcon'
import {LightPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSlideOut} from '@/ui/look/useSlideOut'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useImageDownloader} from '../download/ImageDownloaderContext'
import {imageEventProperties} from './imageEventProperties'
import {type MediaPredicate, isEnabledFor} from './mediaPredicate'
import type {PhotoViewerState} from './PhotoViewerState'

export type PhotoViewerControlsProps = Pick<
  PhotoViewerState,
  'albumId' | 'communityId' | 'context' | 'threadId' | 'threadType'
> & {
  media: MediaRecord
  onDismiss: () => void
  onStoriesShare?: (media: MediaRecord) => void
  storiesShareEnabled?: MediaPredicate
  visible: boolean
}

/** A photo without a timestamp is still uploading, so it was just taken. */
const useTimeText = ({creationTimestamp}: MediaRecord) => {
  const today = useToday()
  const [openedAt] = useState(() => Date.now())
  return shortenedHumanReadableTime(new Date(creationTimestamp ?? openedAt), today)
}

/** The bar below a photo or video with its owner and buttons to save and share. */
export function PhotoViewerControls({
  albumId,
  communityId = '',
  context,
  media,
  onDismiss,
  onStoriesShare,
  storiesShareEnabled,
  threadId,
  threadType,
  visible,
}: PhotoViewerControlsProps) {
  const downloader = useImageDownloader()
  const insets = useSafeAreaInsets()
  const {height: windowHeight} = useWindowDimensions()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const bar = useRef<HostInstance>(null)
  const [height, setHeight] = useState(0)
  const slideOffset = useSlideOut(!visible)
  const [isSaving, setIsSaving] = useState(false)
  const {ownerId = ''} = media
  const owner = useUserProfile(ownerId)
  const time = useTimeText(media)
  const deletedAccountName = useDeletedAccountName(ownerId)
  const properties = useMemo(
    () => imageEventProperties(media, {albumId, communityId, context, threadId, threadType}),
    [albumId, communityId, context, media, threadId, threadType],
  )

  useEffect(() => {
    if (visible) logger.logEvent(AnalyticsEvent.IMAGE_VIEWED, properties)
  }, [logger, properties, visible])

  const openOwner = () => {
    logger.logEvent(AnalyticsEvent.IMAGE_USER_PROFILE, properties)
    navigation.goToUserProfile({contextCommunityId: communityId, userId: ownerId})
    onDismiss()
  }
  const save = async () => {
    const {contentType = '', url = ''} = MediaUtils.GetDownload(media)
    if (!url) return
    setIsSaving(true)
    logger.logEvent(AnalyticsEvent.IMAGE_DOWNLOAD, properties)
    const showSuccess = () =>
      showSnackbar({
        anchorRef: bar,
        text: t(contentType.startsWith('video/') ? 'shared:videoSaved' : 'shared:photoSaved'),
      })
    const showFailure = () =>
      showSnackbar({
        anchorRef: bar,
        header: t('shared:downloadFailed'),
        text: t('shared:errorCheckInternetConnection'),
        variant: 'danger',
      })
    await downloader.download(url, contentType, showSuccess, showFailure)
    setIsSaving(false)
  }

  const hasStories = onStoriesShare !== undefined && isEnabledFor(storiesShareEnabled, media)
  // In landscape, a second row would cover a third of the photo.
  const hasTwoRows = hasStories && windowHeight > minHeightForTwoRows
  const wide = hasTwoRows && styles.wideButton
  return (
    <Animated.View
      onLayout={({nativeEvent}) => setHeight(nativeEvent.layout.height)}
      ref={bar}
      style={[
        styles.bar,
        {
          paddingBottom: Math.max(insets.bottom, StyleConstants.SPACING),
          paddingLeft: insets.left + StyleConstants.SPACING,
          paddingRight: insets.right + StyleConstants.SPACING,
        },
        {transform: [{translateY: Animated.multiply(slideOffset, height)}]},
      ]}
    >
      <View style={hasTwoRows ? styles.column : styles.row}>
        <FadingPressable onPress={openOwner} role="button" style={styles.owner}>
          <Avatar size={48} userId={ownerId} />
          <View style={styles.texts}>
            <ZorviTypography color={NewPalette.white} numberOfLines={1} variant="body1-semibold">
              {owner?.fullName || deletedAccountName}
            </ZorviTypography>
            <ZorviTypography
              color={LightPalette.grey[200]}
              numberOfLines={1}
              variant="body2-regular"
            >
              {time}
            </ZorviTypography>
          </View>
        </FadingPressable>
        <View style={styles.buttons}>
          <NewZorviButton
            IconLeft={isSaving ? undefined : Download}
            busy={isSaving}
            color={NewPalette.white}
            // Media that is still uploading is already on this device.
            disabled={isLocalAddress(MediaUtils.GetDownloadUrl(media))}
            label={t('shared:save')}
            mode="outlined"
            onPress={save}
            size="large"
            style={[styles.transparentButton, wide]}
          />
          {hasStories && (
            <NewZorviButton
              IconLeft={InstagramIcon}
              label={t('events:stories')}
              onPress={() => onStoriesShare(media)}
              size="large"
              style={wide}
            />
          )}
        </View>
      </View>
    </Animated.View>
  )
}

const {SPACING} = StyleConstants
const minHeightForTwoRows = 500

const styles = StyleSheet.create({
  bar: {
    backgroundColor: '#000000aa',
    bottom: 0,
    left: 0,
    padding: SPACING,
    position: 'absolute',
    right: 0,
  },
  buttons: {flexDirection: 'row', gap: SPACING},
  transparentButton: {backgroundColor: 'transparent'},
  column: {gap: SPACING},
  owner: {alignItems: 'center', flex: 1, flexDirection: 'row', gap: SPACING / 2},
  row: {alignItems: 'center', flexDirection: 'row', gap: SPACING},
  texts: {flex: 1},
  wideButton: {flex: 1},
})
