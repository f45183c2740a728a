import ChevronDown from 'lucide-react-native/icons/chevron-down'
import Globe from 'lucide-react-native/icons/globe'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {createDateFormat} from '@/model/time/dateFormats'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {endOf, type EventTimes, moveStart} from '../eventForm'
import {Hint} from '../Hint'
import {DateTimeField} from './DateTimeField'
import {SUPPORTED_TIMEZONES} from './timezones'

type EventDateTimeProps = {
  onChange: (times: EventTimes) => void
  times: EventTimes
}

/** Start and end in the event's time zone. Changing the zone keeps the local times. */
export function EventDateTime({onChange, times}: EventDateTimeProps) {
  const {t} = useTranslation()
  const {end, start} = times
  const hasPassed = useClock(now => endOf(times) <= now)
  return (
    <View style={styles.rows}>
      <ZorviTypography variant="body1-medium">{t('events:dateAndTime')}</ZorviTypography>
      <RowLabel>{t('events:starts')}</RowLabel>
      <View style={styles.row}>
        <DateTimeField
          label={t('events:startDate')}
          mode="date"
          onChange={change => onChange(moveStart(times, change))}
          testID="EditEvent_StartDate"
          value={start}
        />
        <DateTimeField
          label={t('events:startTime')}
          mode="time"
          onChange={change => onChange(moveStart(times, change))}
          testID="EditEvent_StartTime"
          value={start}
        />
      </View>
      <RowLabel>{t('events:ends')}</RowLabel>
      <View style={styles.row}>
        <DateTimeField
          label={t('events:endDate')}
          mode="date"
          onChange={change => onChange({...times, end: {...end, ...change}})}
          testID="EditEvent_EndDate"
          value={end}
        />
        <DateTimeField
          earliest={start}
          label={t('events:endTime')}
          mode="time"
          onChange={change => onChange({...times, end: {...end, ...change}})}
          testID="EditEvent_EndTime"
          value={end}
        />
      </View>
      <TimezoneField onChange={timezone => onChange({...times, timezone})} times={times} />
      {hasPassed && <Hint>{t('events:dateHasPassed')}</Hint>}
    </View>
  )
}

/** Hidden from screen readers, because each input has its own label. */
const RowLabel = ({children}: {children: string}) => (
  <ZorviTypography aria-hidden color={NewPalette.grey[500]} variant="body2-medium">
    {children}
  </ZorviTypography>
)

const formatDateWithZone = createDateFormat({timeZoneName: 'short'})

/** The zone's abbreviation on the event's date. The offsets in the menu ignore daylight saving. */
const findAbbreviation = (times: EventTimes) =>
  // For example "12/24/2026, GMT+9". Not `formatToParts`: on iOS, Hermes splits "GMT+9" into two parts.
  formatDateWithZone(endOf(times), times.timezone).split(/\s/).at(-1) || times.timezone

function TimezoneField({onChange, times}: {onChange: (id: string) => void; times: EventTimes}) {
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const chosen = SUPPORTED_TIMEZONES.findIndex(({id}) => id === times.timezone)
  const abbreviation = findAbbreviation(times)
  return (
    <>
      <FadingPressable
        accessibilityLabel={`${t('events:timezone')}, ${abbreviation}`}
        onPress={() => setIsOpen(true)}
        role="button"
        style={styles.zone}
        testID="EditEvent_Timezone"
      >
        <Globe color={NewPalette.fg} size={16} />
        <ZorviTypography style={styles.zoneName}>{abbreviation}</ZorviTypography>
        <ChevronDown color={NewPalette.fg} size={20} />
      </FadingPressable>
      <NativeModal
        closeButton
        onDismiss={() => setIsOpen(false)}
        title={t('events:timezone')}
        visible={isOpen}
      >
        <FlatList
          data={SUPPORTED_TIMEZONES}
          getItemLayout={(_, index) => ({index, length: rowHeight, offset: index * rowHeight})}
          initialScrollIndex={Math.max(0, chosen - 3)}
          keyExtractor={({id}) => id}
          renderItem={({item: {id, label}}) => (
            <ChoicePressable
              isChosen={id === times.timezone}
              onPress={() => {
                onChange(id)
                setIsOpen(false)
              }}
              role="radio"
              style={[styles.choice, id === times.timezone && styles.chosen]}
            >
              <ZorviTypography maxFontSizeMultiplier={1.6} numberOfLines={1}>
                {label}
              </ZorviTypography>
            </ChoicePressable>
          )}
        />
      </NativeModal>
    </>
  )
}

/** A fixed height, so that `getItemLayout` can scroll to the selected zone without measuring. */
const rowHeight = 48

const styles = StyleSheet.create({
  choice: {height: rowHeight, justifyContent: 'center', paddingHorizontal: StyleConstants.SPACING},
  chosen: {backgroundColor: NewPalette.grey[100]},
  row: {flexDirection: 'row', gap: 8},
  rows: {gap: 8},
  zone: {
    alignItems: 'center',
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    flexDirection: 'row',
    gap: 8,
    minHeight: 48,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  zoneName: {flex: 1},
})
