import {StyleSheet, Text, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'

export function GifIcon({
  color = NewPalette.grey[950],
  size = 24,
}: {
  color?: string
  size?: number
}) {
  return (
    <View style={[styles.box, {borderColor: color, height: size * 0.75, width: size}]}>
      <Text allowFontScaling={false} style={[styles.letters, {color, fontSize: size * 0.42}]}>
        GIF
      </Text>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {alignItems: 'center', borderRadius: 4, borderWidth: 1.5, justifyContent: 'center'},
  letters: {fontWeight: '800'},
})
