import Maximize2 from 'lucide-react-native/icons/maximize-2'
import Minimize2 from 'lucide-react-native/icons/minimize-2'
import {type ReactNode, type Ref, useId, useImperativeHandle, useRef, useState} from 'react'
import {
  Pressable,
  type StyleProp,
  StyleSheet,
  TextInput,
  type TextInputInstance,
  type TextInputProps,
  type TextInputSubmitEditingEvent,
  View,
  type ViewStyle,
} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {endDoubleTap} from '@/ui/buttons/usePress'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {convertLineBreaks, toSingleLine} from './toSingleLine'
import {browserInput, growingBrowserInput} from './browserInput'
import {invalidFieldProps} from './invalidFieldProps'
import {LabelledField} from './LabelledField'
import {useScrollToError} from './ScrollToErrorContext'
import {useFieldFocus} from './useFieldFocus'
import {lineHeight, useNewZorviTextInputStyles} from './useNewZorviTextInputStyles'
import {useAfterCorrection} from './useAfterCorrection'
import {useAutoFocus} from './useAutoFocus'
import {useComposedText} from './useComposedText'

export type NewZorviTextInputProps = Omit<TextInputProps, 'onPress' | 'ref'> & {
  LeftIcon?: ButtonIcon
  RightComponent?: ReactNode
  /** Shows the remaining characters. Longer texts can still be typed. */
  characterCount?: number
  containerStyle?: StyleProp<ViewStyle>
  /** Highlights the field; a string is also shown below it. */
  error?: unknown
  label?: string
  /** The back end's limit: longer texts show an error while typing. */
  maxTextLength?: number
  /** Height of a multiline field before it has to be expanded. */
  maxHeight?: number
  onPress?: () => void
  /** Renders the value as text instead of an input, for fields that open a picker. */
  presentationOnly?: boolean
  ref?: Ref<TextInputInstance>
}

const defaultMaxHeight = 80
/** Fields with a lower limit hold codes and numbers. */
const shortestProseLimit = 20
/**
 * Japanese keyboards produce full-width letters, which aren't valid in an e-mail address, and iPhones a curly
 * apostrophe. Keyboards add a space after a suggested address. Copied addresses may have invisible characters,
 * "mailto:" or a name: Ada Lee <ada@example.com>.
 */
const normalizeAddress = (text: string) =>
  text
    .normalize('NFKC')
    .replace(/\p{Cf}/gu, '')
    .replaceAll('’', "'")
    .trim()
    .replace(/^[^<]*<([^<>]+)>$/, '$1')
    .replace(/^mailto:/i, '')
/** Removes the separators between thousands, as in "1,000", "1.000" and "1 000". */
const removeGrouping = (text: string) =>
  text.normalize('NFKC').replace(/(?<=\d)[\s.,'’](?=\d{3})/g, '')
/** Callers read whole numbers: for "7.5", the field's value is "7". */
const normalizeNumber = (text: string) => /^(\d+)(?:[.,]\d*)?$/.exec(removeGrouping(text))?.[1]
const iconSize = 16

export function NewZorviTextInput({
  LeftIcon,
  RightComponent,
  autoFocus,
  characterCount,
  containerStyle,
  editable = true,
  error: formError,
  label,
  maxLength,
  maxTextLength = 10_000,
  maxHeight = defaultMaxHeight,
  multiline = false,
  numberOfLines = 1,
  onBlur,
  onChange,
  onChangeText,
  onFocus,
  onPress,
  onSubmitEditing,
  presentationOnly = false,
  ref,
  style,
  testID,
  value,
  ...inputProps
}: NewZorviTextInputProps) {
  const {t} = useTranslation()
  const errorId = useId()
  const length = (value ?? '').length
  const excess = length - maxTextLength
  const error = excess > 0 ? t('shared:textTooLong', {count: excess}) : formError
  const input = useRef<TextInputInstance>(null)
  useImperativeHandle<TextInputInstance | null, TextInputInstance | null>(ref, () => input.current)
  const takesFocus = useAutoFocus(autoFocus, input)
  const [isExpanded, setIsExpanded] = useState(false)
  const [contentHeight, setContentHeight] = useState(0)
  const {handleOnBlur, handleOnFocus, isFocused} = useFieldFocus({onBlur, onFocus})
  // iOS would replace names, codes and searches by similar words.
  const isProse = (inputProps.autoCapitalize ?? 'sentences') === 'sentences'
  const submitCorrected = useAfterCorrection<TextInputSubmitEditingEvent>(event =>
    onSubmitEditing?.(event),
  )
  const isAddress = inputProps.keyboardType === 'email-address' && !multiline
  const isWholeNumber = inputProps.inputMode === 'numeric'
  const normalize = isWholeNumber ? normalizeNumber : isAddress ? normalizeAddress : undefined
  // Shows addresses and numbers as typed while the field has focus. Replacing the text would move the caret, on
  // iOS end the composition of a word, and make "75" of "7.5".
  const [typed, setTyped] = useState('')
  const showsTyped = typed !== '' && normalize?.(typed) === value
  const composition = useComposedText({onChange, value: showsTyped ? typed : value})
  const inputStyles = useNewZorviTextInputStyles({
    LeftIcon,
    containerStyle,
    editable,
    error,
    isFocused,
    multiline,
    presentationOnly,
    style,
    value,
  })

  const handlePress = () => {
    onPress?.()
    input.current?.focus()
  }

  const scrollTarget = useScrollToError(Boolean(error), isFocused)
  const name = inputProps.accessibilityLabel ?? label
  const isButton = presentationOnly && Boolean(onPress)
  const isTruncated = multiline && contentHeight > (maxHeight || defaultMaxHeight)
  const ResizeIcon = isExpanded ? Minimize2 : Maximize2
  const shownText = value ?? inputProps.placeholder
  const charactersLeft = characterCount === undefined ? undefined : characterCount - length
  // The system cuts off pasted text at `maxLength`, and leaves out an emoji that doesn't fit as a whole.
  const isFull =
    characterCount === undefined &&
    maxLength !== undefined &&
    maxLength >= shortestProseLimit &&
    length >= maxLength - 1

  return (
    <LabelledField
      charactersLeft={charactersLeft}
      error={error}
      errorId={errorId}
      helperText={isFull ? t('shared:fieldFull', {limit: maxLength}) : undefined}
      label={label}
      ref={scrollTarget}
    >
      <Pressable
        accessibilityLabel={isButton ? [name, shownText].filter(Boolean).join(', ') : undefined}
        accessible={isButton}
        onPress={handlePress}
        // Without a label, `LabelledField` has no view of its own.
        ref={label ? undefined : scrollTarget}
        role={isButton ? 'button' : undefined}
        style={[
          inputStyles.finalContainerStyle,
          LeftIcon && styles.withLeftIcon,
          RightComponent ? styles.withRightComponent : undefined,
        ]}
        tabIndex={isButton ? 0 : -1}
      >
        <View
          style={[
            styles.row,
            inputStyles.finalWrapperStyles,
            !isExpanded && {maxHeight: maxHeight + 2 * StyleConstants.SPACING},
          ]}
        >
          {LeftIcon && (
            <View style={multiline && styles.besideFirstLine}>
              <LeftIcon color={inputStyles.textColor} size={iconSize} />
            </View>
          )}
          {presentationOnly ? (
            <ZorviTypography
              allowFontScaling={false}
              style={[inputStyles.finalInputStyle, inputStyles.finalTextStyle, styles.shrinking]}
              testID={testID}
            >
              {shownText}
            </ZorviTypography>
          ) : (
            <TextInput
              accessibilityLabel={label ?? inputProps.placeholder}
              allowFontScaling={false}
              autoCorrect={isProse ? undefined : false}
              autoFocus={takesFocus}
              editable={editable}
              // iOS only deletes characters from a text that is within the limit.
              maxLength={maxLength && Math.max(maxLength, length)}
              multiline={multiline}
              onBlur={event => {
                setTyped('')
                handleOnBlur(event)
              }}
              onChangeText={text => {
                endDoubleTap()
                const clean = multiline ? convertLineBreaks : toSingleLine
                const cleanText = inputProps.secureTextEntry ? text : clean(text)
                if (normalize) setTyped(cleanText)
                if (isWholeNumber) onChangeText?.(removeGrouping(cleanText))
                else onChangeText?.(isAddress ? normalizeAddress(cleanText) : cleanText)
              }}
              onContentSizeChange={
                multiline
                  ? event => setContentHeight(event.nativeEvent.contentSize.height)
                  : undefined
              }
              onFocus={handleOnFocus}
              onSubmitEditing={isProse && onSubmitEditing ? submitCorrected : onSubmitEditing}
              placeholderTextColor={NewPalette.grey[500]}
              ref={input}
              style={[
                inputStyles.finalInputStyle,
                // `numberOfLines` works differently on each platform.
                multiline && {minHeight: lineHeight * numberOfLines},
                inputStyles.finalTextStyle,
                styles.shrinking,
                multiline ? growingBrowserInput : browserInput,
              ]}
              testID={testID}
              {...composition}
              {...invalidFieldProps(error, errorId)}
              {...inputProps}
            />
          )}
          {(isTruncated || RightComponent) && <Spacer size={8} />}
          {isTruncated ? (
            <Pressable
              accessibilityLabel={t(isExpanded ? 'shared:readLess' : 'shared:readMore')}
              hitSlop={8}
              onPress={() => setIsExpanded(!isExpanded)}
              role="button"
              style={styles.resize}
            >
              <ResizeIcon color={inputStyles.textColor} size={iconSize} />
            </Pressable>
          ) : (
            RightComponent
          )}
        </View>
      </Pressable>
    </LabelledField>
  )
}

const styles = StyleSheet.create({
  besideFirstLine: {alignSelf: 'flex-start', paddingTop: (lineHeight - iconSize) / 2},
  resize: {alignSelf: 'flex-end'},
  row: {...ViewStyles.Row, flexGrow: 1, flexShrink: 1, padding: 0},
  shrinking: {flexBasis: 0, flexShrink: 1, minWidth: 0},
  withLeftIcon: {paddingLeft: StyleConstants.SPACING},
  withRightComponent: {paddingRight: StyleConstants.SPACING},
})
