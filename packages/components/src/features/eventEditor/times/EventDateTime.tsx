import ChevronDown from 'lucide-react-native/icons/chevron-down'
import Globe from 'lucide-react-native/icons/globe'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useClock} from '@/model/time/useClock'
import {isJapanese} from '@/translations/isJapanese'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {endOf, type EventTimes, moveStart} from '../eventForm'
import {Note} from '../Note'
import {DateTimeField} from './DateTimeField'
import {nameTimezone, SUPPORTED_TIMEZONES} from './timezones'

type EventDateTimeProps = {
  /** Later dates are made from this one. */
  movesRepetition: boolean
  onChange: (times: EventTimes) => void
  times: EventTimes
}

/** Start and end as the clocks there show them; another zone keeps what they show. */
export function EventDateTime({movesRepetition, onChange, times}: EventDateTimeProps) {
  const {t} = useTranslation()
  const {end, start} = times
  const hasPassed = useClock(now => endOf(times) <= now)
  return (
    <View style={styles.rows}>
      <ZorviTypography variant="body1-medium">{t('events:dateAndTime')}</ZorviTypography>
      <RowName>{t('events:starts')}</RowName>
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
      <RowName>{t('events:ends')}</RowName>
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
      {hasPassed && <Note>{t('events:dateHasPassed')}</Note>}
      {movesRepetition && <Note>{t('events:movesRepetition')}</Note>}
    </View>
  )
}

/** For the eye: each field says by itself what it is. */
const RowName = ({children}: {children: string}) => (
  <ZorviTypography aria-hidden color={NewPalette.grey[500]} variant="body2-medium">
    {children}
  </ZorviTypography>
)

/** The labels of the list are fixed; the abbreviation tells what holds on the day itself. */
const findAbbreviation = (times: EventTimes) => {
  const format = new Intl.DateTimeFormat(TranslationEngine.language, {
    timeZone: times.timezone,
    timeZoneName: 'short',
  })
  // "12/24/2026, GMT+9". Apple's phones would take "+9" for another part of the date.
  return format.format(endOf(times)).split(/\s/).at(-1) || times.timezone
}

function TimezoneField({onChange, times}: {onChange: (id: string) => void; times: EventTimes}) {
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const chosen = SUPPORTED_TIMEZONES.findIndex(({id}) => id === times.timezone)
  const place = isJapanese() ? nameTimezone(times.timezone) : times.timezone.replaceAll('_', ' ')
  const names = [place, findAbbreviation(times)]
  const zoneName = [...new Set(names)].join(' · ')
  return (
    <>
      <FadingPressable
        accessibilityLabel={`${t('events:timezone')}, ${zoneName}`}
        onPress={() => setIsOpen(true)}
        role="button"
        style={styles.zone}
        testID="EditEvent_Timezone"
      >
        <Globe color={NewPalette.fg} size={16} />
        <ZorviTypography style={styles.zoneName}>{zoneName}</ZorviTypography>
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

/** The list opens at the chosen zone without measuring: all rows are of one height. */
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
