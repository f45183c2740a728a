import {useState} from 'react'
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
  recyclingKey,
  source,
  ...props
}: FastImageProps) {
  const [loaded, setLoaded] = useState<Pick<FastImageProps, 'recyclingKey' | 'source'>>()
  // A photo that moves, as when its upload ends, stays in sight until it has come from there.
  const former = recyclingKey && loaded?.recyclingKey === recyclingKey ? loaded.source : undefined
  return (
    <Image
      {...props}
      defaultSource={former}
      onLoad={recyclingKey ? () => setLoaded({recyclingKey, source}) : undefined}
      source={source}
    />
  )
}
