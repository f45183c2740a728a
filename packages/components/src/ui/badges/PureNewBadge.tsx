import {LinearGradient} from 'expo-linear-gradient'
import Rocket from 'lucide-react-native/icons/rocket'
import {type StyleProp, StyleSheet, Text, type TextStyle, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'

export type PureNewBadgeProps = {
  Icon?: ButtonIcon | null
  badgeStyle?: StyleProp<ViewStyle>
  color?: string
  /** Applied to the outer view and to the gradient inside. */
  containerStyle?: StyleProp<ViewStyle>
  size?: 'medium' | 'miniscule' | 'small' | 'tiny'
  textStyle?: StyleProp<TextStyle>
  value?: string
}

const measure = (size: PureNewBadgeProps['size'], value: string) => {
  switch (size) {
    case 'miniscule':
      return {fontSize: 10, gap: 2}
    case 'tiny':
      return {fontSize: 12, gap: 4}
    default:
      return {fontSize: size === 'small' ? 14 : 16, gap: value.length > 1 ? 8 : 0}
  }
}

export function PureNewBadge({
  Icon = Rocket,
  badgeStyle,
  color = NewPalette.bg,
  containerStyle,
  size = 'tiny',
  textStyle,
  value,
}: PureNewBadgeProps) {
  const {t} = useTranslation()
  const text = value ?? t('shared:new')
  const {fontSize, gap} = measure(size, text)
  const spacer = gap > 0 && <Spacer size={gap} />
  return (
    <View style={containerStyle}>
      <LinearGradient
        colors={['#7237FF', '#31C783']}
        end={{x: 1, y: 1}}
        start={{x: 0, y: 0}}
        style={[styles.pill, containerStyle]}
      >
        {spacer}
        <View style={[styles.content, badgeStyle]}>
          {Icon && size !== 'miniscule' && (
            <>
              <Icon color={color} size={fontSize} />
              {spacer}
            </>
          )}
          <Text
            allowFontScaling={false}
            ellipsizeMode="clip"
            numberOfLines={1}
            style={[styles.text, {color, fontSize}, textStyle]}
          >
            {text}
          </Text>
        </View>
        {spacer}
      </LinearGradient>
    </View>
  )
}

const styles = StyleSheet.create({
  content: {...ViewStyles.Row, padding: 4},
  pill: {
    ...ViewStyles.Row,
    borderRadius: StyleConstants.EXTRA_ROUNDNESS,
    justifyContent: 'center',
  },
  text: {
    fontFamily: StyleConstants.FONT_FAMILY,
    fontWeight: '500',
    textTransform: 'uppercase',
  },
})
