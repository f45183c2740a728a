import {type DimensionValue, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'

type SkeletonStyle = {style?: StyleProp<ViewStyle>}

const fill = {backgroundColor: NewPalette.grey[100]}

export function SkeletonButton({style}: SkeletonStyle) {
  return <View style={[styles.button, style]} />
}

export function SkeletonCircle({size}: {size: number}) {
  return <View style={[fill, {borderRadius: size, height: size, width: size}]} />
}

export function SkeletonImage({
  height = 160,
  style,
  width = 160,
}: SkeletonStyle & {height?: DimensionValue; width?: DimensionValue}) {
  return <View style={[fill, {height, width}, style]} />
}

export function SkeletonSquircle({size = 38, style}: SkeletonStyle & {size?: number}) {
  return (
    <View style={[fill, {borderRadius: Math.round(size / 4), height: size, width: size}, style]} />
  )
}

export function SkeletonText({
  height = 16,
  style,
  width = '100%',
}: SkeletonStyle & {height?: DimensionValue; width?: DimensionValue}) {
  return <View style={[styles.text, {height, width}, style]} />
}

/** A chat message; "rtl" shows the author on the right. */
export function SkeletonMessage({direction = 'ltr'}: {direction?: 'ltr' | 'rtl'}) {
  return (
    <View style={{direction}}>
      <View style={styles.messageTop}>
        <SkeletonCircle size={32} />
        <Spacer size={4} />
        <View style={styles.messageAuthor}>
          <SkeletonText width="50%" />
        </View>
      </View>
      <View style={styles.messageBody}>
        <Spacer size={36} />
        <SkeletonText height={56} />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  button: {...fill, borderRadius: StyleConstants.ROUNDNESS, height: 42, width: 160},
  messageAuthor: {flex: 1},
  messageBody: {flexDirection: 'row', marginTop: -8},
  messageTop: {alignItems: 'flex-start', flexDirection: 'row'},
  text: {...fill, borderRadius: StyleConstants.LESS_ROUNDNESS, flexShrink: 1},
})
