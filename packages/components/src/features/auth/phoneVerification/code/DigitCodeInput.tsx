/*
 * Renders a row of one-digit text fields that behave like a single code field. A text change or
 * Backspace is turned into a `DigitEdit` by the functions of `digitCode`, and `apply` then passes
 * the digits to the parent and moves the focus. The parent owns the digits; refs here hold the
 * fields and their last reported selections, which are needed to tell a new digit from the old
 * one.
 */
import {useEffect, useEffectEvent, useRef} from 'react'
import {
  Keyboard,
  Platform,
  type StyleProp,
  StyleSheet,
  type TextInputInstance,
  View,
  type ViewStyle,
} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviTextInput, type NewZorviTextInputProps} from '@/ui/inputs/NewZorviTextInput'
import {type DigitEdit, enterNewCode, enterText, eraseDigit, type Selection} from './digitCode'

type DigitCodeInputProps = Omit<
  NewZorviTextInputProps,
  | 'containerStyle'
  | 'label'
  | 'onChangeText'
  | 'onFocus'
  | 'onKeyPress'
  | 'ref'
  | 'testID'
  | 'value'
> & {
  containerStyle?: StyleProp<ViewStyle>
  digits: string[]
  setDigits: (digits: string[]) => void
  /** The first box gets the test id `${testIDPrefix}-0`. */
  testIDPrefix?: string
}

const noSelection: Selection = {end: 0, start: 0}

/**
 * Browsers select the text of a field that is focused with Tab, and fire no input event if the same digit is
 * typed over it.
 */
const dropSelection = (field: unknown) => {
  // `HTMLInputElement` doesn't exist on native platforms, so its type has to be checked before
  // `instanceof`.
  if (typeof HTMLInputElement === 'undefined' || !(field instanceof HTMLInputElement)) return
  // With the caret at the end, typing 2 in a box with 2 gives "22". That is a change, so the focus
  // moves on.
  field.setSelectionRange(field.value.length, field.value.length)
}

/** A text field for each digit. Pasting or autofilling a code fills all of them. */
export function DigitCodeInput({
  autoFocus = false,
  containerStyle,
  digits,
  setDigits,
  testIDPrefix,
  ...boxProps
}: DigitCodeInputProps) {
  const {t} = useTranslation()
  const boxes = useRef<(TextInputInstance | null)[]>([])
  const selections = useRef<Selection[]>([])

  // False while a code is being checked, as the boxes aren't editable then. A second rejection
  // thus turns it true again and moves the focus once more.
  const isRejected = Boolean(boxProps.error) && boxProps.editable !== false
  // After a wrong code, typing in the first box starts a new code. The other boxes correct single digits.
  const startsNewCode = (box: number) => isRejected && box === 0 && digits.every(Boolean)
  // Focuses the first empty box. If all are filled, `indexOf` gives -1 and the first box is used,
  // where typing starts a new code.
  const focusNextDigit = useEffectEvent(() =>
    boxes.current[Math.max(0, digits.indexOf(''))]?.focus(),
  )
  useEffect(() => {
    if (isRejected) focusNextDigit()
  }, [isRejected])

  // After 123456 is rejected, typing 7 in the first box leaves just 7, while typing 9 in the third
  // gives 129456.
  const enter = (box: number, text: string) => {
    const selection = selections.current[box] ?? noSelection
    return startsNewCode(box)
      ? enterNewCode(digits, text, selection)
      : enterText(digits, box, text, selection)
  }
  const erase = (box: number) =>
    startsNewCode(box) ? enterNewCode(digits, '', noSelection) : eraseDigit(digits, box)

  const apply = (edit: DigitEdit, box: number) => {
    setDigits(edit.digits)
    // Null means that a whole code was pasted or autofilled, so the keyboard can go.
    if (edit.focusedBox === null) {
      boxes.current[box]?.blur()
      Keyboard.dismiss()
    } else if (edit.focusedBox !== box) boxes.current[edit.focusedBox]?.focus()
  }

  return (
    <View role="group" style={[styles.row, containerStyle]}>
      {digits.map((digit, box) => (
        <View key={box} style={styles.box}>
          <NewZorviTextInput
            {...boxProps}
            accessibilityLabel={`${t('phoneVerification:codePageHeader')} ${box + 1}/${digits.length}`}
            autoComplete={box === 0 ? codeAutoComplete : 'off'}
            autoFocus={autoFocus && box === 0}
            containerStyle={styles.frame}
            keyboardType="number-pad"
            onChangeText={text => apply(enter(box, text), box)}
            onFocus={({target}) => dropSelection(target)}
            onKeyPress={({nativeEvent}) => {
              // Backspace in an empty box changes no text, so the key press has to be handled:
              // with 123 entered, it deletes the 3 from the fourth box.
              if (nativeEvent.key === 'Backspace') apply(erase(box), box)
            }}
            onSelectionChange={({nativeEvent}) => {
              selections.current[box] = nativeEvent.selection
            }}
            ref={input => {
              boxes.current[box] = input
            }}
            returnKeyType="done"
            style={styles.digit}
            testID={testIDPrefix && `${testIDPrefix}-${box}`}
            textContentType={box === 0 ? 'oneTimeCode' : 'none'}
            value={digit}
          />
        </View>
      ))}
    </View>
  )
}

/**
 * Used for the first box only; `enterText` spreads an autofilled code from there.
 */
const codeAutoComplete = Platform.select({
  android: 'sms-otp' as const,
  default: 'one-time-code' as const,
})

const styles = StyleSheet.create({
  box: {flex: 1},
  digit: {fontSize: 20, lineHeight: 24, textAlign: 'center'},
  frame: {paddingLeft: 4, paddingRight: 4},
  row: {flexDirection: 'row', gap: 8},
})
