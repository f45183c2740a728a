import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {MediaUtils} from '@/model/media/MediaUtils'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {InertView} from '@/ui/focus/InertView'
import {NewPalette} from '@/ui/look/palette'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {VideoPlayer} from '../video/VideoPlayer'
import {resolveSharedMediaVideoMetadata, resolveVideoMetadataKey} from '../video/videoRenditions'
import {PhotoViewerControls, type PhotoViewerControlsProps} from './PhotoViewerControls'
import {PinchZoom} from './PinchZoom'

type PhotoPageProps = PhotoViewerControlsProps & {
  /** Whether the page is next to the visible one, and therefore hidden from screen readers. */
  isOffScreen: boolean
  setOverlayVisible: (change: (isVisible: boolean) => boolean) => void
}

const maxImageWidth = 2000

/** A full-screen photo or video with its controls. */
export function PhotoPage({isOffScreen, setOverlayVisible, ...controls}: PhotoPageProps) {
  const {context = 'chat', media} = controls
  const {t} = useTranslation()
  const {height, width} = useWindowDimensions()
  const [imageUrl, imageWidth, imageHeight] = MediaUtils.GetBestImageMetadata(media, width, true)
  const video = resolveSharedMediaVideoMetadata(media)
  // Some media have no stored size.
  const fit = (ownWidth = 0, ownHeight = 0) => ({
    height: Math.min(ownHeight || height, height),
    width: Math.min(ownWidth || width, width),
  })

  if (!video && !imageUrl) {
    return (
      <InertView isInert={isOffScreen} style={[styles.page, {height, width}]}>
        <Spinner color={NewPalette.white} size="large" />
      </InertView>
    )
  }
  return (
    <InertView isInert={isOffScreen} style={[styles.page, {height, width}]}>
      {video ? (
        <View style={fit(video.dimensionsWidth, video.dimensionsHeight)}>
          <ZorviImage
            resizeMode="contain"
            style={StyleSheet.absoluteFill}
            uri={MediaUtils.GetBestImageMetadata(media, width)[0]}
          />
          {/* On Android, several videos that load side by side can exceed the app's memory. */}
          {!isOffScreen && (
            <VideoPlayer
              context={context}
              onPlaybackChange={isPlaying => setOverlayVisible(() => !isPlaying)}
              videoStyle={StyleSheet.absoluteFill}
              videoType={resolveVideoMetadataKey(video.url, media) ?? undefined}
              videoUrl={video.url ?? ''}
            />
          )}
        </View>
      ) : (
        // A new key resets the zoom when the device rotates.
        <PinchZoom key={width} onTap={() => setOverlayVisible(isVisible => !isVisible)}>
          <View
            accessibilityLabel={t('chats:photo')}
            accessible
            role="img"
            style={fit(imageWidth, imageHeight)}
          >
            <ZorviImage
              recyclingKey={media.photoId}
              resizeMode="contain"
              resizeWidth={imageWidth > maxImageWidth ? maxImageWidth : undefined}
              uri={imageUrl}
            />
          </View>
        </PinchZoom>
      )}
      <PhotoViewerControls {...controls} />
    </InertView>
  )
}

const styles = StyleSheet.create({
  page: {alignItems: 'center', justifyContent: 'center'},
})
