import DateTimePicker, {type DateTimePickerEvent} from '@react-native-community/datetimepicker'
import {useCallback, useLayoutEffect, useRef, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import type {ClockTime} from '@/model/time/dates'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {isDarkPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import type {DateTimeFieldProps} from './clockFields'

/** The picker counts in UTC, where every hour exists: what it shows is the clock's, not the device's. */
const toDate = ({day, hour, minute, month, year}: ClockTime) =>
  new Date(Date.UTC(year, month - 1, day, hour, minute))

const formats = {
  date: {day: 'numeric', month: 'short', weekday: 'short', year: 'numeric'},
  time: {hour: 'numeric', minute: 'numeric'},
} satisfies Record<string, Intl.DateTimeFormatOptions>

/** The phone's own picker of a day or a time. */
export function DateTimeField(props: DateTimeFieldProps) {
  const {earliest, label, mode, onChange, testID, value} = props
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const date = toDate(value)
  const earliestDate = earliest && toDate(earliest)
  const text = new Intl.DateTimeFormat(TranslationEngine.language, {
    ...formats[mode],
    timeZone: 'UTC',
  }).format(date)
  const choose = (chosen: Date | undefined) => {
    if (!chosen) return
    const [year, month, day] = [
      chosen.getUTCFullYear(),
      chosen.getUTCMonth() + 1,
      chosen.getUTCDate(),
    ]
    onChange(
      mode === 'date'
        ? {day, month, year}
        : {hour: chosen.getUTCHours(), minute: chosen.getUTCMinutes()},
    )
  }
  const latestChoose = useRef(choose)
  useLayoutEffect(() => {
    latestChoose.current = choose
  })
  // With another function Android's open dialog would begin anew, at the old day.
  const answer = useCallback(({type}: DateTimePickerEvent, chosen?: Date) => {
    // It has buttons of its own; Apple's wheel tells of each stop.
    if (Platform.OS === 'android') setIsOpen(false)
    if (type === 'set') latestChoose.current(chosen)
  }, [])
  const picker = (
    <DateTimePicker
      display={Platform.OS === 'ios' ? 'spinner' : 'default'}
      // A wheel that can't show what is chosen would show something else.
      minimumDate={earliestDate && earliestDate <= date ? earliestDate : undefined}
      mode={mode}
      onChange={answer}
      // The sheet keeps its colours when the phone turns dark.
      themeVariant={isDarkPalette ? 'dark' : 'light'}
      timeZoneName="UTC"
      value={date}
    />
  )
  return (
    <View style={styles.field}>
      <NewZorviTextInput
        accessibilityLabel={label}
        onPress={() => setIsOpen(true)}
        presentationOnly
        testID={testID}
        value={text}
      />
      {Platform.OS === 'android' ? (
        isOpen && picker
      ) : (
        <ZorviContextualMenu
          accessibilityLabel={label}
          onDismiss={() => setIsOpen(false)}
          visible={isOpen}
        >
          <View style={styles.sheet}>
            {picker}
            <NewZorviButton
              label={t('shared:done')}
              onPress={() => setIsOpen(false)}
              size="medium"
            />
          </View>
        </ZorviContextualMenu>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  field: {flex: 1},
  sheet: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
