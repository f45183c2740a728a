import {type ImageStyle, type StyleProp, StyleSheet} from 'react-native'
import {NewPalette} from '../look/palette'
import {FastImage, type FastImageProps} from './FastImage'

export type ZorviImageProps = {
  aspectRatio?: number
  blurRadius?: number
  resizeHeight?: number
  resizeMode?: FastImageProps['resizeMode']
  resizeQuality?: number
  resizeWidth?: number
  source?: FastImageProps['source']
  style?: StyleProp<ImageStyle>
  testID?: string
  tintColor?: string
  uri?: string
}

/** A picture by its address or out of the app; nothing while it has neither. */
export function ZorviImage({
  aspectRatio,
  blurRadius,
  resizeMode = 'cover',
  source,
  style,
  testID,
  tintColor,
  uri,
}: ZorviImageProps) {
  const shownSource = uri ? {uri} : source
  if (!shownSource) return null
  return (
    <FastImage
      blurRadius={blurRadius}
      resizeMode={resizeMode}
      source={shownSource}
      style={[resizeMode !== 'contain' && styles.filled, aspectRatio ? {aspectRatio} : null, style]}
      testID={testID}
      tintColor={tintColor}
    />
  )
}

const styles = StyleSheet.create({filled: {backgroundColor: NewPalette.grey[100]}})
