import DateTimePicker, {type DateTimePickerEvent} from '@react-native-community/datetimepicker'
import {useCallback, useLayoutEffect, useRef, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {createDateFormat} from '@/model/time/dateFormats'
import type {ClockTime} from '@/model/time/dates'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {isDarkPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import type {DateTimeFieldProps} from './dateTimeFieldProps'

/**
 * The picker runs in UTC, where every local time exists, so daylight saving in the device's zone has no
 * effect.
 */
const toDate = ({day, hour, minute, month, year}: ClockTime) =>
  new Date(Date.UTC(year, month - 1, day, hour, minute))

const formats = {
  date: createDateFormat({day: 'numeric', month: 'short', weekday: 'short', year: 'numeric'}),
  time: createDateFormat({hour: 'numeric', minute: 'numeric'}),
}

/** Opens the native date or time picker. */
export function DateTimeField(props: DateTimeFieldProps) {
  const {earliest, label, mode, onChange, testID, value} = props
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const date = toDate(value)
  const earliestDate = earliest && toDate(earliest)
  const text = formats[mode](date.getTime(), 'UTC')
  const changeDate = (chosen: Date | undefined) => {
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
  const latestChangeDate = useRef(changeDate)
  useLayoutEffect(() => {
    latestChangeDate.current = changeDate
  })
  // Must stay the same function: on Android, a new `onChange` resets the open dialog to the initial date.
  const handleChange = useCallback(({type}: DateTimePickerEvent, chosen?: Date) => {
    // The Android dialog closes itself. The iOS wheel calls this at each stop and closes with our button.
    if (Platform.OS === 'android') setIsOpen(false)
    if (type === 'set') latestChangeDate.current(chosen)
  }, [])
  const picker = (
    <DateTimePicker
      display={Platform.OS === 'ios' ? 'spinner' : 'default'}
      // With a minimum after the selected time, the iOS wheel would show another time than the selected one.
      minimumDate={earliestDate && earliestDate <= date ? earliestDate : undefined}
      mode={mode}
      onChange={handleChange}
      // The app's palette doesn't change while it runs, even if the device switches to dark mode.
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
