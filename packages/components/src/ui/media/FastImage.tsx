import {Image, type ImageStyle, type StyleProp} from 'react-native'

export type FastImageProps = {
  blurRadius?: number
  onError?: () => void
  /** Tells the picture's own size in pixels; a browser's view can't. */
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

export function FastImage({
  onLoad: _onLoad,
  priority: _priority,
  recyclingKey: _recyclingKey,
  ...props
}: FastImageProps) {
  return <Image {...props} />
}
