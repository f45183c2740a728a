import X from 'lucide-react-native/icons/x'
import {type ReactNode, useRef} from 'react'
import {
  type HostInstance,
  Platform,
  type StyleProp,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {type ButtonIcon, NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useMenuKeys} from '@/ui/focus/useMenuKeys'
import {MaterialIcon, type MaterialIconName} from '@/ui/icons/MaterialIcon'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useNumberOfLines} from '@/ui/text/useNumberOfLines'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ZorviContextualMenu} from './ZorviContextualMenu'
import {ZorviContextualMenuFlatList} from './ZorviContextualMenuFlatList'

/** A menu item: a row in "text" mode, a large button in "button" mode. */
export type ListMenuItem = {
  Icon?: ButtonIcon
  /** Rows only. */
  backgroundColor?: string
  /** Buttons only: shown after the label. */
  badge?: ReactNode
  color?: string
  disabled?: boolean
  hidden?: boolean
  /** Rows only: used if there is no `Icon`. */
  icon?: MaterialIconName
  key?: string
  label?: string
  /** Rows only: used if there is neither `Icon` nor `icon`. */
  left?: ReactNode
  onPress?: () => void
  /** Buttons only: filled instead of outlined. */
  primary?: boolean
  /** Rows only. */
  right?: ReactNode
  subLabel?: string
  testID?: string
}

export type ZorviListMenuProps = {
  Icon?: ButtonIcon
  /** Needed if there is no title. */
  accessibilityLabel?: string
  backdropTestID?: string
  children?: ReactNode
  closeButton?: boolean
  contentStyle?: StyleProp<ViewStyle>
  /** Where the menu is opened; currently unused. */
  context?: string
  description?: string
  horizontalSeparator?: boolean
  items: readonly (ListMenuItem | false | null | undefined)[]
  listTestID?: string
  mode?: 'button' | 'text'
  onDismiss: () => void
  style?: StyleProp<ViewStyle>
  textColor?: string
  title?: string
  titleTestID?: string
  underLine?: boolean
  visible: boolean
}

type Entry = {item: ListMenuItem; position: number}

const listEntries = (items: ZorviListMenuProps['items']): Entry[] =>
  items.flatMap((item, position) => (item && item.label && !item.hidden ? [{item, position}] : []))

/** A menu of actions in a bottom sheet. It closes before the chosen action runs. */
export function ZorviListMenu({
  Icon,
  accessibilityLabel,
  backdropTestID,
  children,
  closeButton = false,
  contentStyle,
  description,
  horizontalSeparator = true,
  items,
  listTestID,
  mode = 'text',
  onDismiss,
  style,
  textColor = NewPalette.grey[950],
  title,
  titleTestID,
  underLine = false,
  visible,
}: ZorviListMenuProps) {
  const {t} = useTranslation()
  const {height: windowHeight} = useWindowDimensions()
  const insets = useSafeAreaInsets()
  // Limits the menu to the height of the screen, so that the list scrolls.
  const maxHeight = windowHeight - insets.top - insets.bottom - 2 * StyleConstants.SPACING
  const titleColor = textColor || NewPalette.grey[990]
  const isButtonMode = mode === 'button'
  const menu = useRef<HostInstance>(null)
  useMenuKeys(menu, visible)

  const choose = (item: ListMenuItem) => {
    onDismiss()
    item.onPress?.()
  }

  const renderEntry = ({item: {item, position}}: {item: Entry}) =>
    isButtonMode ? (
      <MenuButton item={item} onPress={() => choose(item)} />
    ) : (
      <>
        {(horizontalSeparator || (position === 0 && !title)) && <HorizontalSeparator size={0} />}
        <MenuRow item={item} onPress={() => choose(item)} />
      </>
    )

  return (
    <ZorviContextualMenu
      accessibilityLabel={accessibilityLabel ?? title}
      backdropTestID={backdropTestID}
      contentStyle={contentStyle}
      onDismiss={onDismiss}
      visible={visible}
    >
      <View ref={menu} style={[styles.menu, underLine && styles.tighterMenu, {maxHeight}]}>
        {title ? (
          <View>
            <View style={ViewStyles.Row} testID={titleTestID}>
              {Icon && (
                <>
                  <Icon color={titleColor} size={16} />
                  <Spacer size={8} />
                </>
              )}
              <ZorviTypography
                allowFontScaling={false}
                color={titleColor}
                role="heading"
                style={styles.title}
                variant="title2-semibold"
              >
                {title}
              </ZorviTypography>
              {closeButton && (
                <FadingPressable
                  accessibilityLabel={t('shared:close')}
                  hitSlop={8}
                  onPress={onDismiss}
                  role="button"
                >
                  <X color={titleColor} size={24} />
                </FadingPressable>
              )}
            </View>
            {description ? (
              <Text allowFontScaling={false} style={styles.description}>
                {description}
              </Text>
            ) : null}
          </View>
        ) : null}
        {underLine && <HorizontalSeparator size={0} />}
        {children}
        <ZorviContextualMenuFlatList
          ItemSeparatorComponent={isButtonMode ? Spacer : undefined}
          alwaysBounceVertical={false}
          data={listEntries(items)}
          initialNumToRender={Platform.OS === 'web' ? items.length : undefined}
          keyExtractor={({item, position}: Entry) => `${item.key ?? ''}${position}`}
          renderItem={renderEntry}
          showsVerticalScrollIndicator={false}
          style={style}
          testID={listTestID}
        />
      </View>
    </ZorviContextualMenu>
  )
}

type MenuEntryProps = {item: ListMenuItem; onPress: () => void}

function MenuButton({item, onPress}: MenuEntryProps) {
  const noticeLines = useNumberOfLines({numberOfLines: 2})
  return (
    <>
      {item.subLabel ? (
        <Text numberOfLines={noticeLines} style={styles.notice}>
          {item.subLabel}
        </Text>
      ) : null}
      <NewZorviButton
        IconLeft={item.Icon}
        badge={item.badge}
        color={item.color ?? NewPalette.grey[950]}
        disabled={item.disabled}
        label={item.label}
        mode={item.primary ? 'contained' : 'outlined'}
        onPress={onPress}
        size="large"
        testID={item.testID}
      />
    </>
  )
}

function MenuRow({item, onPress}: MenuEntryProps) {
  const {Icon, disabled = false} = item
  const labelLines = useNumberOfLines({numberOfLines: 1})
  const subLabelLines = useNumberOfLines({numberOfLines: 2})
  const shade = disabled ? NewPalette.grey[500] : (item.color ?? NewPalette.grey[950])
  return (
    <FadingPressable
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      role="button"
      style={[styles.row, {backgroundColor: item.backgroundColor ?? NewPalette.bg}]}
      testID={item.testID}
    >
      {Icon ? (
        <>
          <Icon color={shade} size={24} />
          <Spacer size={8} />
        </>
      ) : item.icon ? (
        <MaterialIcon color={shade} name={item.icon} size={24} />
      ) : (
        item.left
      )}
      <View style={styles.texts}>
        <Text numberOfLines={labelLines} style={[styles.label, {color: shade}]}>
          {item.label}
        </Text>
        {item.subLabel ? (
          <Text numberOfLines={subLabelLines} style={[TextStyles.body2, {color: shade}]}>
            {item.subLabel}
          </Text>
        ) : null}
      </View>
      {item.right ? (
        <>
          <Spacer size={8} />
          {item.right}
        </>
      ) : null}
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  description: {...TextStyles.body1, color: NewPalette.grey[500], marginTop: 8},
  label: {...TextStyles.body1, fontWeight: '500'},
  menu: {
    flexGrow: 1,
    flexShrink: 1,
    gap: StyleConstants.SPACING * 1.5,
    minWidth: 300,
    padding: StyleConstants.SPACING * 1.5,
  },
  notice: {
    ...TextStyles.h6,
    marginBottom: StyleConstants.SPACING / 2,
    marginHorizontal: StyleConstants.SPACING,
    marginTop: StyleConstants.SPACING,
  },
  // No fixed height, so that rows grow with the device's font size.
  row: {...ViewStyles.Row, minHeight: 70, paddingVertical: 8},
  texts: {flex: 1, paddingLeft: 8},
  tighterMenu: {gap: StyleConstants.SPACING * 0.75},
  title: {flex: 1},
})
