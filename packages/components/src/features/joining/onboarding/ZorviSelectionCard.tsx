import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {pressOnSpace} from '@/ui/buttons/pressOnSpace'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {TickBox} from '@/ui/choices/TickBox'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ZorviSelectionCardProps = {
  checked: boolean
  /** Shown in the card's footer. */
  children?: ReactNode
  image?: string
  onPress: () => void
  subtitle?: string
  testID?: string
  title: string
}

const IMAGE_SIZE = 50

/** A card with a checkbox. */
export function ZorviSelectionCard({
  checked,
  children,
  image = '',
  onPress,
  subtitle = '',
  testID = '',
  title,
}: ZorviSelectionCardProps) {
  return (
    <ZorviCard
      {...pressOnSpace(onPress)}
      accessibilityLabel={title}
      aria-checked={checked}
      onPress={onPress}
      role="checkbox"
      style={styles.card}
      testID={testID}
    >
      <View style={styles.header}>
        {image !== '' && (
          <ZorviImage
            resizeHeight={IMAGE_SIZE * 2}
            resizeWidth={IMAGE_SIZE * 2}
            style={styles.image}
            uri={image}
          />
        )}
        <View style={styles.texts}>
          <ZorviTypography>{title}</ZorviTypography>
          {subtitle !== '' && (
            <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
              {subtitle}
            </ZorviTypography>
          )}
        </View>
        {/* ZorviCard debounces presses. The checkbox doesn't, so that a choice can be undone at once. */}
        <Pressable accessible={false} aria-hidden hitSlop={16} onPress={onPress} tabIndex={-1}>
          <TickBox isChecked={checked} />
        </Pressable>
      </View>
      {children ? <View style={styles.footer}>{children}</View> : null}
    </ZorviCard>
  )
}

const styles = StyleSheet.create({
  card: {overflow: 'hidden'},
  footer: {backgroundColor: NewPalette.grey[100], gap: 4, padding: StyleConstants.SPACING},
  header: {...ViewStyles.Row, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  image: {borderRadius: IMAGE_SIZE / 2, height: IMAGE_SIZE, width: IMAGE_SIZE},
  texts: {flex: 1},
})
