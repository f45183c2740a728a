import {Image} from 'expo-image'
import type {ImageStyle, StyleProp} from 'react-native'

export type FastImageProps = {
  blurRadius?: number
  resizeMode: 'contain' | 'cover'
  source: number | {uri?: string}
  style?: StyleProp<ImageStyle>
  testID?: string
  tintColor?: string
}

/** Unlike the system's own view it keeps pictures on the device, and draws SVG too. */
export function FastImage({resizeMode, source, ...props}: FastImageProps) {
  return (
    <Image
      {...props}
      cachePolicy="memory-disk"
      contentFit={resizeMode}
      // A row that a list uses again must not show the last person's face under the next name.
      recyclingKey={typeof source === 'number' ? undefined : source.uri}
      source={source}
    />
  )
}
