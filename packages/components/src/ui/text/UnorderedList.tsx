import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography, type ZorviTypographyProps} from './ZorviTypography'

type ListItemProps = Omit<ZorviTypographyProps, 'children' | 'style'> & {
  item: string
  /** Style of the text without the bullet. */
  style?: StyleProp<TextStyle>
}

function ListItem({item, style, ...typography}: ListItemProps) {
  return (
    <View style={styles.item}>
      <ZorviTypography {...typography}>•</ZorviTypography>
      <ZorviTypography {...typography} style={[styles.text, style]}>
        {item}
      </ZorviTypography>
    </View>
  )
}

type UnorderedListProps = {
  contentContainerStyle?: StyleProp<ViewStyle>
  data: readonly string[]
  style?: StyleProp<ViewStyle>
}

/** A bulleted list. */
export function UnorderedList({contentContainerStyle, data, style}: UnorderedListProps) {
  return (
    <View role="list" style={style}>
      <View style={[styles.content, contentContainerStyle]}>
        {data.map(item => (
          <ListItem item={item} key={item} />
        ))}
      </View>
    </View>
  )
}
UnorderedList.Item = ListItem

const styles = StyleSheet.create({
  content: {paddingLeft: StyleConstants.SPACING / 2},
  item: {flexDirection: 'row', gap: 8},
  text: {flex: 1},
})
