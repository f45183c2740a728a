import {Image} from 'expo-image'
import type {ImageStyle, StyleProp} from 'react-native'
import {isLocalAddress} from '@/model/media/mediaRecords'

export type FastImageProps = {
  blurRadius?: number
  onError?: () => void
  /** Receives the image's size in pixels. */
  onLoad?: (size: {height: number; width: number}) => void
  priority?: 'high' | 'low' | 'normal'
  /** Identifies the image, for lists that recycle rows and for photos whose URL changes. */
  recyclingKey?: string
  resizeMode: 'contain' | 'cover'
  source: number | {uri?: string}
  style?: StyleProp<ImageStyle>
  testID?: string
  tintColor?: string
}

/** Unlike React Native's Image, caches images on disk and supports SVG. */
export function FastImage({onLoad, recyclingKey, resizeMode, source, ...props}: FastImageProps) {
  const uri = typeof source === 'number' ? undefined : source.uri
  return (
    <Image
      {...props}
      cachePolicy="memory-disk"
      contentFit={resizeMode}
      // Otherwise, iOS decodes picked photos in their original size, each of which takes up to 200 MB.
      enforceEarlyResizing={isLocalAddress(uri)}
      onLoad={onLoad && (({source: {height, width}}) => onLoad({height, width}))}
      // Without a key, a recycled row briefly shows the previous row's image.
      recyclingKey={recyclingKey ?? uri}
      source={source}
    />
  )
}
