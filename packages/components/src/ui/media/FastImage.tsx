import {Image, type ImageStyle, type StyleProp} from 'react-native'

export type FastImageProps = {
  blurRadius?: number
  resizeMode: 'contain' | 'cover'
  source: number | {uri?: string}
  style?: StyleProp<ImageStyle>
  testID?: string
  tintColor?: string
}

export function FastImage(props: FastImageProps) {
  return <Image {...props} />
}
