/*
 * Shows three or four square tiles in one row, sized from the measured width of the section. The
 * photos come from useAlbumPhotos, while the store tells whether the group's photos have loaded,
 * which decides if a placeholder may fill a free place. Photos and placeholder share one press
 * handler, which logs the event and opens the album.
 */
import {use} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {GroupTabTitle} from '../GroupTabTitle'
import {PhotoThumbnail} from '@/features/media/albums/PhotoThumbnail'
import {PhotoThumbnailMode} from '@/features/media/albums/PhotoThumbnailMode'
import {UploadMediaPlaceholder} from '@/features/media/albums/UploadMediaPlaceholder'
import {useAlbumPhotos} from '@/features/media/albums/useAlbumPhotos'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {MediaUtils} from '@/model/media/MediaUtils'
import {AllCommunityPhotosSelector, type PhotosRootState} from '@/model/media/photosSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {useColumnWidth} from '@/ui/layout/useColumnWidth'
import {StyleConstants} from '@/ui/look/styleConstants'

const albumId = 'all'
/**
 * Used in the size calculation and in the styles, which must agree for the tiles to fit the row
 * exactly.
 */
const gap = 8

/** A row of the group's newest photos. Each opens the album. */
export function AlbumSection() {
  const {communityId} = use(CommunityContext)
  const {matchXs} = useContentDimensions()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const photos = useAlbumPhotos({albumId})
  // An undefined entry means not loaded yet, which differs from a group without photos. Without
  // this check the placeholder would appear while photos are still on their way.
  const isLoaded = useSelector(
    (state: PhotosRootState) => AllCommunityPhotosSelector(state)[communityId] !== undefined,
  )
  const {t} = useTranslation()
  const {onLayout, width} = useColumnWidth()

  const count = matchXs ? 3 : 4
  // Takes the gaps between tiles and the padding on both sides off the width, then divides the
  // rest. With a width of 360, a SPACING of 16 and three tiles, that is (360 - 16 - 32) / 3 = 104.
  const side = (width - gap * (count - 1) - 2 * StyleConstants.SPACING) / count
  const openAlbum = () => {
    logger.logEvent(AnalyticsEvent.ALBUM_OPEN, {albumId})
    navigation.goToDeepLink(ZorviLinks.GroupSettings_Album(communityId, albumId))
  }

  // The minimum height reserves the row before the photos arrive. One placeholder is shown however
  // many places are free: one photo in a row of four leaves two places empty.
  return (
    <View onLayout={onLayout} style={styles.section}>
      <GroupTabTitle text={t('shared:album')} />
      <View style={[styles.tiles, {minHeight: side}]}>
        {photos.slice(0, count).map((photo, index) => (
          <PhotoThumbnail
            key={photo.photoId}
            mode={PhotoThumbnailMode.VIEW}
            number={index + 1}
            onPress={openAlbum}
            style={{borderRadius: StyleConstants.ROUNDNESS, height: side, width: side}}
            uri={MediaUtils.GetSquareUrl(photo)}
            video={!!photo.video}
          />
        ))}
        {isLoaded && photos.length < count && (
          <UploadMediaPlaceholder height={side} onPress={openAlbum} width={side} />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  section: {gap, paddingHorizontal: StyleConstants.SPACING},
  tiles: {flexDirection: 'row', gap},
})
