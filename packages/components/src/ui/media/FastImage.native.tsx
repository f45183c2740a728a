import {Image} from 'expo-image'
import type {ImageStyle, StyleProp} from 'react-native'

export type FastImageProps = {
  blurRadius?: number
  onError?: () => void
  /** Tells the picture's own size in pixels. */
  onLoad?: (size: {height: number; width: number}) => void
  priority?: 'high' | 'low' | 'normal'
  /** Which picture this is. A list that uses its rows again needs it, and so does a photo that moves. */
  recyclingKey?: string
  resizeMode: 'contain' | 'cover'
  source: number | {uri?: string}
  style?: StyleProp<ImageStyle>
  testID?: string
  tintColor?: string
}

/** Unlike the system's own view it keeps pictures on the device, and draws SVG too. */
export function FastImage({onLoad, recyclingKey, resizeMode, source, ...props}: FastImageProps) {
  return (
    <Image
      {...props}
      cachePolicy="memory-disk"
      contentFit={resizeMode}
      onLoad={onLoad && (({source: {height, width}}) => onLoad({height, width}))}
      // A row that a list uses again must not show the last person's face under the next name.
      recyclingKey={recyclingKey ?? (typeof source === 'number' ? undefined : source.uri)}
      source={source}
    />
  )
}
