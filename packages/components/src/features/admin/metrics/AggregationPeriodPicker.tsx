import ChevronDown from 'lucide-react-native/icons/chevron-down'
import Circle from 'lucide-react-native/icons/circle'
import CircleDot from 'lucide-react-native/icons/circle-dot'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {AggregationPeriodContext} from '@/features/payments/AggregationPeriodContext'
import {
  AggregationPeriod,
  type AggregationPeriodDates,
  getAggregationPeriodDates,
  getAggregationPeriodLabel,
} from '@/model/admin/metrics/aggregationPeriods'
import {createDateFormat} from '@/model/time/dateFormats'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const periods = [
  AggregationPeriod.PAST_7_DAYS,
  AggregationPeriod.PAST_28_DAYS,
  AggregationPeriod.THIS_MONTH,
  AggregationPeriod.LAST_MONTH,
  AggregationPeriod.THIS_YEAR,
  AggregationPeriod.LAST_YEAR,
]

const formatDay = createDateFormat({day: 'numeric', month: 'short'})
const formatDayAndYear = createDateFormat({day: 'numeric', month: 'short', year: 'numeric'})

const formatRange = (
  period: AggregationPeriod,
  {periodEnd, periodStart}: AggregationPeriodDates,
) => {
  const isYear = period === AggregationPeriod.THIS_YEAR || period === AggregationPeriod.LAST_YEAR
  const format = isYear ? formatDayAndYear : formatDay
  return t('shared:range', {from: format(periodStart), to: format(Math.min(periodEnd, Date.now()))})
}

/** Shows the selected period, and opens a menu to change it. */
export function AggregationPeriodPicker() {
  const [state, setState] = useContext(AggregationPeriodContext)
  const {aggregationPeriod, periodLabel} = state
  const [isOpen, open, close] = useZorviDialogState()
  const {t} = useTranslation()
  const choose = (period: AggregationPeriod) => {
    setState({...state, aggregationPeriod: period})
    close()
  }
  return (
    <>
      <FadingPressable
        accessibilityHint={t('adminMetrics:selectDateRange')}
        onPress={open}
        role="button"
        style={styles.switcher}
        testID="aggregation-period-picker"
      >
        <View style={styles.label}>
          <ZorviTypography variant="body1-semibold">{periodLabel}</ZorviTypography>
          <ChevronDown color={NewPalette.fg} size={20} />
        </View>
        <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
          {formatRange(aggregationPeriod, state).toUpperCase()}
        </ZorviTypography>
      </FadingPressable>
      <ZorviContextualMenu
        accessibilityLabel={t('adminMetrics:selectDateRange')}
        contentStyle={styles.sheet}
        onDismiss={close}
        visible={isOpen}
      >
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('adminMetrics:selectDateRange')}
        </ZorviTypography>
        {periods.map(period => (
          <PeriodRow
            isChosen={period === aggregationPeriod}
            key={period}
            onPress={() => choose(period)}
            period={period}
          />
        ))}
      </ZorviContextualMenu>
    </>
  )
}

function PeriodRow({
  isChosen,
  onPress,
  period,
}: {
  isChosen: boolean
  onPress: () => void
  period: AggregationPeriod
}) {
  const Mark = isChosen ? CircleDot : Circle
  return (
    <ChoicePressable isChosen={isChosen} onPress={onPress} role="radio" style={styles.row}>
      <Mark color={isChosen ? NewPalette.secondary.base : NewPalette.grey[500]} size={24} />
      <View style={styles.texts}>
        <ZorviTypography variant="body1-medium">
          {getAggregationPeriodLabel(period)}
        </ZorviTypography>
        <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
          {formatRange(period, getAggregationPeriodDates(period))}
        </ZorviTypography>
      </View>
    </ChoicePressable>
  )
}

const styles = StyleSheet.create({
  label: {...ViewStyles.Row, gap: 4},
  row: {...ViewStyles.Row, gap: 12, minHeight: 48},
  sheet: {gap: 12, padding: StyleConstants.SPACING},
  switcher: {alignSelf: 'flex-start', gap: 2},
  texts: {flexShrink: 1},
})
