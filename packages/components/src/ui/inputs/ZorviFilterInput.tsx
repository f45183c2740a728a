import {type ComponentRef, memo, useEffect, useEffectEvent, useRef, useState} from 'react'
import {
  Keyboard,
  Platform,
  Pressable,
  type StyleProp,
  StyleSheet,
  TextInput,
  View,
  type ViewStyle,
} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {endDoubleTap} from '@/ui/buttons/usePress'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useAutoFocus} from './useAutoFocus'

type ZorviFilterInputProps = {
  align?: 'center' | 'flex-end' | 'flex-start'
  autoFocus?: boolean
  backgroundColor?: string
  label?: string
  loading?: boolean
  onActivated?: () => void
  /** Called when the filter has neither focus nor text. */
  onBlur?: () => void
  onChangeText?: (text: string) => void
  onDeactivated?: () => void
  onFocus?: () => void
  /** Replaces expanding the field when the pill is pressed. */
  onPress?: () => void
  style?: StyleProp<ViewStyle>
  testID?: string
  value?: string
}

/** The pill has to re-render before the field can gain or lose focus. */
const RENDER_DELAY_MS = 50

/** A labelled pill that turns into a search field while it has focus or text. */
export const ZorviFilterInput = memo(function ZorviFilterInput({
  align = 'center',
  autoFocus = false,
  backgroundColor = NewPalette.grey[100],
  label,
  loading = false,
  onActivated,
  onBlur,
  onChangeText,
  onDeactivated,
  onFocus,
  onPress,
  style,
  testID,
  value = '',
}: ZorviFilterInputProps) {
  const {t} = useTranslation()
  const input = useRef<ComponentRef<typeof TextInput>>(null)
  const takesFocus = useAutoFocus(autoFocus, input)
  const [isFocused, setIsFocused] = useState(autoFocus)
  const isExpanded = isFocused || value !== ''
  // On the web, the Tab key reaches the hidden field, which then expands.
  const isButton = !isExpanded && (Platform.OS !== 'web' || Boolean(onPress))

  const report = useEffectEvent(() => {
    if (isExpanded) {
      onActivated?.()
    } else {
      onBlur?.()
      onDeactivated?.()
    }
  })
  useEffect(() => report(), [isExpanded])

  const expand = () => {
    setIsFocused(true)
    setTimeout(() => input.current?.focus(), RENDER_DELAY_MS)
  }

  const leave = () => {
    setIsFocused(false)
    Keyboard.dismiss()
  }

  const clear = () => {
    onChangeText?.('')
    setTimeout(leave, RENDER_DELAY_MS)
  }

  return (
    <Pressable
      accessibilityLabel={label}
      accessible={isButton}
      onPress={onPress ?? expand}
      role={isButton ? 'button' : undefined}
      style={[styles.pill, {backgroundColor}, style]}
      tabIndex={Platform.OS === 'web' && !isButton ? -1 : undefined}
      testID={testID}
    >
      {(isExpanded || !onPress) && (
        <View style={!isExpanded && styles.hidden}>
          <TextInput
            aria-label={label}
            autoCapitalize="none"
            autoCorrect={false}
            autoFocus={takesFocus}
            onBlur={leave}
            onChangeText={entered => {
              endDoubleTap()
              onChangeText?.(entered)
            }}
            onFocus={() => {
              setIsFocused(true)
              onFocus?.()
            }}
            placeholder={label}
            placeholderTextColor={NewPalette.grey[500]}
            ref={input}
            style={styles.input}
            testID={testID && `${testID}-input`}
            value={value}
          />
        </View>
      )}
      {isExpanded ? (
        <Pressable
          accessibilityLabel={t('shared:close')}
          onPress={clear}
          role="button"
          style={styles.clear}
          // An empty field collapses when it loses focus, which would remove the focused button.
          tabIndex={value === '' ? -1 : 0}
        >
          {loading && <Spinner color={NewPalette.grey[500]} size="small" style={styles.spinner} />}
          <MaterialIcon color={NewPalette.grey[500]} name="close-circle" size={24} />
        </Pressable>
      ) : (
        <View style={[styles.labelRow, {justifyContent: align}]}>
          <MaterialIcon
            color={NewPalette.grey[500]}
            name="magnify"
            size={24}
            style={styles.searchIcon}
          />
          <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} style={styles.label}>
            {label}
          </ZorviTypography>
        </View>
      )}
    </Pressable>
  )
})

const styles = StyleSheet.create({
  clear: {
    ...ViewStyles.Row,
    height: 48,
    paddingHorizontal: StyleConstants.SPACING,
    position: 'absolute',
    right: -4,
    top: -6,
  },
  // Stays mounted so that it can receive focus.
  hidden: {height: 0, overflow: 'hidden'},
  input: {
    ...TextStyles.body1,
    backgroundColor: 'transparent',
    lineHeight: 20,
    paddingVertical: 0,
    ...Platform.select<object>({
      default: {marginLeft: 16, marginRight: 48},
      web: {outlineStyle: 'none', paddingLeft: 16, paddingRight: 48, width: '100%'},
    }),
  },
  label: {flexShrink: 1},
  labelRow: {...ViewStyles.Row, marginHorizontal: 8},
  pill: {borderRadius: 100, justifyContent: 'center', minHeight: 35},
  searchIcon: {marginRight: 3},
  spinner: {marginRight: 8},
})
