import {useEffect, useRef, useState} from 'react'
import {Animated, Platform, type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {MaterialIcon, type MaterialIconName} from '@/ui/icons/MaterialIcon'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ChoicePressable} from './ChoicePressable'

type Option<Value extends string> = {
  icon?: MaterialIconName
  label?: string
  value: Value
}

type SwitchSelectorProps<Value extends string> = {
  color?: string
  labelColor?: string
  onChange: (value: Value) => void
  options: readonly Option<Value>[]
  size?: 'large' | 'medium' | 'small'
  style?: StyleProp<ViewStyle>
  value: Value
}

const sizes = {
  large: {fontSize: 16, iconSize: 24, space: 12},
  medium: {fontSize: 14, iconSize: 20, space: 9},
  small: {fontSize: 14, iconSize: 20, space: 6},
}

/** Radio buttons side by side; a highlight slides to the chosen one. */
export function SwitchSelector<Value extends string>({
  color = NewPalette.secondary.base,
  labelColor = color,
  onChange,
  options,
  size = 'large',
  style,
  value,
}: SwitchSelectorProps<Value>) {
  const [width, setWidth] = useState(0)
  const [position] = useState(() => new Animated.Value(0))
  const isPressed = useRef(false)
  const {fontSize, iconSize, space} = sizes[size]
  const optionWidth = width / options.length
  const activeIndex = options.findIndex(option => option.value === value)
  const share = 100 / options.length
  // Uses percentages until the width is measured: the chosen label is unreadable without the highlight.
  const pill: ViewStyle = width
    ? {left: 0, width: optionWidth}
    : {left: `${Math.max(0, activeIndex) * share}%`, width: `${share}%`}

  useEffect(() => {
    const left = Math.max(0, activeIndex) * optionWidth
    // Only a press animates; a new width or a value set by the caller moves the highlight immediately.
    if (isPressed.current) {
      const useNativeDriver = Platform.OS !== 'web'
      Motion.timing(position, {duration: 400, toValue: left, useNativeDriver}).start(() => {
        isPressed.current = false
      })
    } else position.setValue(left)
  }, [activeIndex, optionWidth, position])

  const press = (pressed: Value) => {
    isPressed.current = pressed !== value
    // Lets the pressed state render first: the change may redraw a whole list.
    setTimeout(() => onChange(pressed), 10)
  }

  return (
    <Animated.View
      onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}
      role="radiogroup"
      style={[styles.control, style]}
    >
      <Animated.View
        style={[styles.pill, pill, {backgroundColor: color, transform: [{translateX: position}]}]}
      />
      {options.map(option => {
        const isActive = option.value === value
        const optionColor = isActive ? NewPalette.bg : labelColor
        return (
          <ChoicePressable
            hitSlop={10}
            isChosen={isActive}
            key={option.value}
            onPress={() => press(option.value)}
            role="radio"
            style={[styles.option, {paddingVertical: space}]}
          >
            {option.icon && <MaterialIcon color={optionColor} name={option.icon} size={iconSize} />}
            {option.label ? (
              <ZorviTypography
                color={optionColor}
                style={[styles.label, {fontSize}, !!option.icon && styles.besideIcon]}
              >
                {option.label}
              </ZorviTypography>
            ) : null}
          </ChoicePressable>
        )
      })}
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  besideIcon: {marginLeft: 4},
  control: {...ViewStyles.Row, backgroundColor: NewPalette.grey[100], borderRadius: 50},
  label: {...TextStyles[500], letterSpacing: 0},
  option: {...ViewStyles.Row, flex: 1, justifyContent: 'center'},
  pill: {borderRadius: 50, height: '100%', position: 'absolute'},
})
