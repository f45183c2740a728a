import {isEqual} from 'es-toolkit/predicate/isEqual'
import {memo} from 'react'
import {type ImageStyle, type StyleProp, StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {getLoggableUri} from '@/model/analytics/getLoggableUri'
import {NewPalette} from '@/ui/look/palette'
import {FastImage, type FastImageProps} from './FastImage'
import {useImageCdnUri} from './useImageCdnUri'
import {useImageRetry} from './useImageRetry'

export type ZorviImageProps = Pick<
  FastImageProps,
  'blurRadius' | 'priority' | 'recyclingKey' | 'testID' | 'tintColor'
> & {
  aspectRatio?: number
  /** Size to request from the image CDN, in pixels: twice the displayed size for sharp images. */
  resizeHeight?: number
  resizeMode?: FastImageProps['resizeMode']
  resizeQuality?: number
  resizeWidth?: number
  source?: FastImageProps['source']
  style?: StyleProp<ImageStyle>
  uri?: string
}

const largestSide = 4000

// Prevents reloading images when the parent re-renders with equal props.
const Picture = memo(FastImage, isEqual)

/** An image from a URL or a bundled asset. Renders nothing without either. */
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
  const {handleError, retryCount} = useImageRetry(shownUri)
  const shownSource = shownUri ? {uri: shownUri} : source
  if (!shownSource || (typeof shownSource === 'object' && shownSource.uri === '')) return null
  return (
    <Picture
      {...props}
      key={retryCount}
      onError={handleError}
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
  // Bundled images would otherwise keep their own height.
  byRatio: {height: 'auto'},
  // Visible until the image has loaded.
  filled: {backgroundColor: NewPalette.grey[100]},
  whole: {height: '100%', width: '100%'},
})
