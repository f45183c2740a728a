import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {type ReactNode, useState} from 'react'
import {
  Keyboard,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NewBadge} from '@/ui/badges/NewBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import type {TypographyVariantName} from '@/ui/text/typographyVariants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type HeaderToggleProps = {
  children?: ReactNode
  color?: string
  containerStyle?: StyleProp<ViewStyle>
  defaultShown?: boolean
  headerStyle?: StyleProp<TextStyle>
  headerVariant?: TypographyVariantName
  iconSize?: number
  justifyContent?: ViewStyle['justifyContent']
  testID?: string
  title?: string
  /** Id of the interaction that each press counts, and that ends the "New" badge. */
  userInteractionId?: string
}

/** A header that toggles the section below it. */
export function HeaderToggle({
  children,
  color = NewPalette.secondary.base,
  containerStyle,
  defaultShown = false,
  headerStyle,
  headerVariant = 'body1-semibold',
  iconSize = 18,
  justifyContent,
  testID,
  title,
  userInteractionId,
}: HeaderToggleProps) {
  const dispatch = useAppDispatch()
  const [isShown, setIsShown] = useState(defaultShown)
  const Chevron = isShown ? ChevronDown : ChevronRight
  const shownColor = color || NewPalette.grey[500]

  const handlePress = () => {
    Keyboard.dismiss()
    setIsShown(!isShown)
    if (userInteractionId) void dispatch(IncrementUserInteraction(userInteractionId))
  }

  return (
    <View style={containerStyle}>
      <FadingPressable
        aria-expanded={isShown}
        hitSlop={{bottom: 8, top: 12}}
        onPress={handlePress}
        role="button"
        style={[styles.header, {justifyContent}]}
        testID={testID}
      >
        <View style={styles.title}>
          <ZorviTypography
            color={shownColor}
            style={[styles.text, headerStyle]}
            variant={headerVariant}
          >
            {title}
          </ZorviTypography>
          {userInteractionId ? <NewBadge userInteractionId={userInteractionId} /> : null}
        </View>
        <Chevron color={shownColor} size={iconSize} />
      </FadingPressable>
      {isShown && children}
    </View>
  )
}

const styles = StyleSheet.create({
  header: {...ViewStyles.Row, gap: 4, marginBottom: 4},
  text: {flexShrink: 1},
  title: {...ViewStyles.Row, flexShrink: 1, gap: 8},
})
