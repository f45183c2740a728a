import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View, type ViewStyle} from 'react-native'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Squircle, type SquircleProps} from './Squircle'

type SquircleListItemProps = Pick<
  SquircleProps,
  'Icon' | 'color' | 'icon' | 'iconMode' | 'iconSize' | 'imageUri' | 'label' | 'size'
> & {
  Right?: ReactNode
  badge?: ReactNode
  iconBackgroundColor?: string
  labelStyle?: StyleProp<TextStyle>
  onPress?: () => void
  style?: StyleProp<ViewStyle>
  testID?: string
  /** Extra buttons at the end of the row. */
  tools?: ReactNode
}

export function SquircleListItem({
  Right,
  badge,
  color = NewPalette.fg,
  iconBackgroundColor,
  label,
  labelStyle,
  onPress,
  style,
  testID,
  tools,
  ...squircleProps
}: SquircleListItemProps) {
  const content = (
    <>
      <View aria-hidden>
        <Squircle
          {...squircleProps}
          backgroundColor={iconBackgroundColor}
          color={color}
          label={label}
        />
      </View>
      <ZorviTypography
        color={squircleProps.icon ? color : undefined}
        numberOfLines={1}
        style={[styles.label, labelStyle]}
      >
        {label}
      </ZorviTypography>
      {badge}
      <View style={styles.gap} />
      {Right}
    </>
  )
  return (
    <View style={[styles.row, style]}>
      {onPress ? (
        <FadingPressable onPress={onPress} role="button" style={styles.main} testID={testID}>
          {content}
        </FadingPressable>
      ) : (
        <View style={styles.main} testID={testID}>
          {content}
        </View>
      )}
      {tools}
    </View>
  )
}

const styles = StyleSheet.create({
  gap: {flexGrow: 1},
  // Shrinks before the badge and `Right` do.
  label: {...TextStyles.bold, flexShrink: 1, marginLeft: StyleConstants.SPACING / 2},
  main: {...ViewStyles.Row, flex: 1, paddingVertical: StyleConstants.SPACING / 2},
  row: ViewStyles.Row,
})
