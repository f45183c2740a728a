import {useState} from 'react'
import {Image, type ImageStyle, type StyleProp} from 'react-native'

export type FastImageProps = {
  blurRadius?: number
  onError?: () => void
  /** Receives the image's size in pixels. Never called on the web. */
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

export function FastImage({
  onLoad: _onLoad,
  priority: _priority,
  recyclingKey,
  source,
  ...props
}: FastImageProps) {
  const [loaded, setLoaded] = useState<Pick<FastImageProps, 'recyclingKey' | 'source'>>()
  // When a photo's URL changes, for example after its upload, the old one stays visible until the new one has
  // loaded.
  const previousSource =
    recyclingKey && loaded?.recyclingKey === recyclingKey ? loaded.source : undefined
  return (
    <Image
      {...props}
      defaultSource={previousSource}
      onLoad={recyclingKey ? () => setLoaded({recyclingKey, source}) : undefined}
      source={source}
    />
  )
}
