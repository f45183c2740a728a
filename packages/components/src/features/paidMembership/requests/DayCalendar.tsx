import ChevronLeft from 'lucide-react-native/icons/chevron-left'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {useRef, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {createDateFormat, formatFullDay, formatMonthAndYear} from '@/model/time/dateFormats'
import {addMonths, dayText, daysOfMonth, startOfDayText, startOfMonth} from '@/model/time/dates'
import {useToday} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {FlatList} from '@/ui/lists/FlatList'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {selectedState} from '@/ui/look/selectedState'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {weekdayWidth} from '@/ui/look/weekdayWidth'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type DayCalendarProps = {
  /** Days have the format "2026-12-15". */
  firstDay: string
  lastDay: string
  onDayPress: (day: string) => void
  selectedDay: string
  width: number
}

const keyOfMonth = (month: number) => String(month)
const monthOf = (day: string) => startOfMonth(startOfDayText(day))

const listMonths = (days: readonly string[]) => {
  const [first = '', last = ''] = [days.toSorted()[0], days.toSorted().at(-1)]
  const months = [monthOf(first)]
  while ((months.at(-1) ?? 0) < monthOf(last)) {
    months.push(addMonths(months.at(-1) ?? 0, 1))
  }
  return months
}

/** A calendar with one page per month, opened at the selected day. */
export function DayCalendar({firstDay, lastDay, selectedDay, width, ...month}: DayCalendarProps) {
  const {t} = useTranslation()
  const list = useRef<FlatList<number>>(null)
  const [months] = useState(() => listMonths([firstDay, lastDay, selectedDay]))
  const [index, setIndex] = useState(() => months.indexOf(monthOf(selectedDay)))
  const [startIndex] = useState(index)
  const show = (next: number) => {
    setIndex(next)
    list.current?.scrollToIndex({animated: !Motion.isReduced(), index: next})
  }
  const title = formatMonthAndYear(months[index] ?? 0)
  return (
    <View style={{width}}>
      <View style={styles.header}>
        <FadingPressable
          accessibilityLabel={t('shared:back')}
          disabled={index === 0}
          onPress={() => show(index - 1)}
          role="button"
          style={[styles.arrow, index === 0 && styles.hidden]}
        >
          <ChevronLeft color={NewPalette.fg} size={24} />
        </FadingPressable>
        <ZorviTypography aria-live="polite" variant="body1-semibold">
          {title}
        </ZorviTypography>
        <FadingPressable
          accessibilityLabel={t('shared:next')}
          disabled={index === months.length - 1}
          onPress={() => show(index + 1)}
          role="button"
          style={[styles.arrow, index === months.length - 1 && styles.hidden]}
        >
          <ChevronRight color={NewPalette.fg} size={24} />
        </FadingPressable>
      </View>
      <FlatList
        data={months}
        getItemLayout={(_, position) => ({
          index: position,
          length: width,
          offset: width * position,
        })}
        horizontal
        initialNumToRender={1}
        initialScrollIndex={startIndex}
        keyExtractor={keyOfMonth}
        onMomentumScrollEnd={({nativeEvent}) =>
          setIndex(Math.round(nativeEvent.contentOffset.x / width))
        }
        pagingEnabled
        ref={list}
        renderItem={({item}) => (
          <Month
            {...month}
            firstDay={firstDay}
            lastDay={lastDay}
            month={item}
            selectedDay={selectedDay}
            width={width}
          />
        )}
        showsHorizontalScrollIndicator={false}
        windowSize={3}
      />
    </View>
  )
}

const formatWeekday = createDateFormat({weekday: 'narrow'})

function Month({
  firstDay,
  lastDay,
  month,
  onDayPress,
  selectedDay,
  width,
}: DayCalendarProps & {month: number}) {
  const {days, firstWeekday} = daysOfMonth(month)
  const today = dayText(useToday())
  const colorOf = (day: string) => {
    if (day === selectedDay) return NewPalette.white
    if (day < firstDay || day > lastDay) return NewPalette.grey[200]
    return day === today ? NewPalette.secondary.base : NewPalette.fg
  }
  return (
    <View style={[styles.month, {width}]}>
      {Array.from({length: 7}, (_, weekday) => (
        // 4 January 2026 is a Sunday.
        <View key={weekday} style={styles.cell}>
          <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
            {formatWeekday(Date.UTC(2026, 0, 4 + weekday), 'UTC')}
          </ZorviTypography>
        </View>
      ))}
      {Array.from({length: firstWeekday}, (_, blank) => (
        <View key={`blank${blank}`} style={styles.cell} />
      ))}
      {days.map((day, position) => (
        <View key={day} style={styles.cell}>
          <Pressable
            accessibilityLabel={formatFullDay(day)}
            {...selectedState(day === selectedDay)}
            disabled={day < firstDay || day > lastDay}
            onPress={() => onDayPress(day)}
            role="button"
            style={[styles.day, day === selectedDay && styles.selected]}
            testID={`calendar-day-${day}`}
          >
            <ZorviTypography allowFontScaling={false} color={colorOf(day)} variant="body2-medium">
              {position + 1}
            </ZorviTypography>
          </Pressable>
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  arrow: {padding: 8},
  cell: {alignItems: 'center', height: 44, justifyContent: 'center', width: weekdayWidth},
  day: {alignItems: 'center', borderRadius: 20, height: 40, justifyContent: 'center', width: 40},
  header: {...ViewStyles.Row, justifyContent: 'space-between', padding: StyleConstants.SPACING / 2},
  hidden: {opacity: 0},
  month: {alignContent: 'flex-start', flexDirection: 'row', flexWrap: 'wrap', height: 7 * 44},
  selected: {backgroundColor: NewPalette.secondary.base},
})
