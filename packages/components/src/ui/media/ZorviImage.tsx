import {isEqual} from 'es-toolkit/predicate/isEqual'
import {memo} from 'react'
import {type ImageStyle, type StyleProp, StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/uriHead'
import {NewPalette} from '@/ui/look/palette'
import {FastImage, type FastImageProps} from './FastImage'
import {useImageCdnUri} from './useImageCdnUri'
import {usePictureTries} from './usePictureTries'

export type ZorviImageProps = Pick<
  FastImageProps,
  'blurRadius' | 'priority' | 'recyclingKey' | 'testID' | 'tintColor'
> & {
  aspectRatio?: number
  /** What to ask of the image CDN, in pixels: twice the size that is drawn looks sharp. */
  resizeHeight?: number
  resizeMode?: FastImageProps['resizeMode']
  resizeQuality?: number
  resizeWidth?: number
  source?: FastImageProps['source']
  style?: StyleProp<ImageStyle>
  uri?: string
}

const largestSide = 4000

// A parent that draws again with equal values must not load its pictures again.
const Picture = memo(FastImage, isEqual)

/** A picture by its address or out of the app; nothing while it has neither. */
export function ZorviImage({
  aspectRatio,
  resizeHeight,
  resizeMode = 'cover',
  resizeQuality,
  resizeWidth,
  source,
  style,
  uri = '',
  ...props
}: ZorviImageProps) {
  const logger = useLoggingService()
  const shownUri = useImageCdnUri(uri, {
    height: resizeHeight,
    quality: resizeQuality,
    width: resizeWidth,
  })
  const {noteFailure, tries} = usePictureTries()
  const shownSource = shownUri ? {uri: shownUri} : source
  if (!shownSource || (typeof shownSource === 'object' && shownSource.uri === '')) return null
  return (
    <Picture
      {...props}
      key={tries}
      onError={noteFailure}
      onLoad={({height, width}) => {
        if (!shownUri || Math.max(height, width) <= largestSide) return
        logger.logEvent(AnalyticsEvent.Debug_LargeImage, {
          height,
          uri: getLoggableUri(shownUri),
          width,
        })
      }}
      resizeMode={resizeMode}
      source={shownSource}
      style={[
        aspectRatio ? styles.byRatio : null,
        resizeMode === 'contain' ? styles.whole : styles.filled,
        style,
        aspectRatio ? {aspectRatio} : null,
      ]}
    />
  )
}

const styles = StyleSheet.create({
  // A picture out of the app would bring its own height.
  byRatio: {height: 'auto'},
  // Shows until the picture has loaded.
  filled: {backgroundColor: NewPalette.grey[100]},
  whole: {height: '100%', width: '100%'},
})
