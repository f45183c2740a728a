import {Platform, type StyleProp, StyleSheet, Text, View, type ViewStyle} from 'react-native'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ChoicePressable} from './ChoicePressable'

export type SelectorItem = {
  Icon?: ButtonIcon
  description?: string
  subText?: string
  testID?: string
  title: string
}

type ZorviContextualMenuSelectorProps<Key extends string> = {
  /** Needed if there is no `title`. */
  accessibilityLabel?: string
  containerStyle?: StyleProp<ViewStyle>
  /** "membershipType" adds space between an item's title and description. */
  context?: string
  /** Shown in the order of the record's keys. */
  items: Record<Key, SelectorItem>
  onChange: (key: Key) => void
  /** Also called after a choice. The caller hides the sheet. */
  onDismiss: () => void
  title?: string
  value?: Key
  visible: boolean
}

export function ZorviContextualMenuSelector<Key extends string>({
  accessibilityLabel,
  containerStyle,
  context,
  items,
  onChange,
  onDismiss,
  title,
  value,
  visible,
}: ZorviContextualMenuSelectorProps<Key>) {
  const choose = (key: Key) => {
    onChange(key)
    onDismiss()
  }
  return (
    <ZorviContextualMenu
      accessibilityLabel={accessibilityLabel ?? title}
      contentStyle={[styles.sheet, containerStyle]}
      onDismiss={onDismiss}
      visible={visible}
    >
      {title ? (
        <Text role="heading" style={styles.heading}>
          {title}
        </Text>
      ) : null}
      {keysOf(items).map(key => {
        const {Icon, description, subText, testID, title: itemTitle} = items[key]
        const isChosen = key === value
        const color = isChosen ? NewPalette.secondary.base : NewPalette.grey[500]
        return (
          <ChoicePressable
            isChosen={isChosen}
            key={key}
            onPress={() => choose(key)}
            role="radio"
            style={[styles.item, {borderColor: color}]}
            testID={testID}
          >
            <View style={ViewStyles.Row}>
              {Icon && (
                <>
                  <Icon color={color} size={16} />
                  <Spacer size={8} />
                </>
              )}
              <Text style={[styles.title, {color}]}>{itemTitle}</Text>
            </View>
            {description ? (
              <Text
                style={[styles.description, context === 'membershipType' && styles.apart, {color}]}
              >
                {description}
              </Text>
            ) : null}
            {subText ? <Text style={[styles.subText, {color}]}>{subText}</Text> : null}
          </ChoicePressable>
        )
      })}
      <Spacer size={Platform.OS === 'ios' ? 8 : 24} />
    </ZorviContextualMenu>
  )
}

const keysOf = <Key extends string>(items: Record<Key, SelectorItem>) => Object.keys(items) as Key[]

const styles = StyleSheet.create({
  apart: {marginTop: 8},
  description: {...TextStyles.body2, lineHeight: 19},
  heading: {...TextStyles.body0, ...TextStyles.bold, color: NewPalette.grey[990]},
  item: {
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    marginTop: 16,
    padding: 16,
  },
  // The sheet itself adds the bottom safe area.
  sheet: {
    borderRadius: 0,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
  subText: {...TextStyles.body2, marginTop: 16},
  title: {...TextStyles.body1, ...TextStyles.medium, flexShrink: 1},
})
