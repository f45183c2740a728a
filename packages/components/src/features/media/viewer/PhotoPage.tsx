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
  /** It stands beside the page that is looked at. */
  isBeside: boolean
  setOverlayVisible: (change: (isVisible: boolean) => boolean) => void
}

const largestCopy = 2000

/** One photo or video on the full screen, with what can be done with it below. */
export function PhotoPage({isBeside, setOverlayVisible, ...controls}: PhotoPageProps) {
  const {context = 'chat', media} = controls
  const {t} = useTranslation()
  const {height, width} = useWindowDimensions()
  const [imageUrl, imageWidth, imageHeight] = MediaUtils.GetBestImageMetadata(media, width, true)
  const video = resolveSharedMediaVideoMetadata(media)
  // Of some media nobody knows the size.
  const fit = (ownWidth = 0, ownHeight = 0) => ({
    height: Math.min(ownHeight || height, height),
    width: Math.min(ownWidth || width, width),
  })

  if (!video && !imageUrl) {
    return (
      <InertView isInert={isBeside} style={[styles.page, {height, width}]}>
        <Spinner color={NewPalette.white} size="large" />
      </InertView>
    )
  }
  return (
    <InertView isInert={isBeside} style={[styles.page, {height, width}]}>
      {video ? (
        <VideoPlayer
          context={context}
          onPlaybackChange={isPlaying => setOverlayVisible(() => !isPlaying)}
          videoStyle={fit(video.dimensionsWidth, video.dimensionsHeight)}
          videoType={resolveVideoMetadataKey(video.url, media) ?? undefined}
          videoUrl={video.url ?? ''}
        />
      ) : (
        // An enlarged photo would stand askew once the phone is turned.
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
              resizeWidth={imageWidth > largestCopy ? largestCopy : undefined}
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
