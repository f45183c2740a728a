import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {formatMonth, months} from '@/model/account/memberSince'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DropDownMenu} from '@/ui/choices/DropDownMenu'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviModal} from '@/ui/overlays/ZorviModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const shownYears = 101

type MonthYearPickerProps = {
  initialMonth: string
  /** 0 if not set. */
  initialYear: number
  onDismiss: () => void
  onUpdate: (month: string, year: number) => void
  title: string
  visible: boolean
}

export function MonthYearPicker(props: MonthYearPickerProps) {
  const {initialMonth, initialYear, onDismiss, onUpdate, title, visible} = props
  const {t} = useTranslation()
  const [today] = useState(() => new Date())
  const [month, setMonth] = useState(initialMonth || months[today.getMonth()]!)
  const [year, setYear] = useState(initialYear || today.getFullYear())
  return (
    <ZorviModal
      accessibilityLabel={title}
      onDismiss={onDismiss}
      style={styles.box}
      visible={visible}
    >
      <View style={styles.content}>
        <ZorviTypography role="heading" style={TextStyles.h6}>
          {title}
        </ZorviTypography>
        <View style={styles.row}>
          <View style={styles.cell}>
            <DropDownMenu
              items={months.map(name => ({
                key: name,
                label: formatMonth(name),
                onPress: () => setMonth(name),
              }))}
              testID="month-picker"
              value={month}
            />
          </View>
          <View style={styles.cell}>
            <DropDownMenu
              items={Array.from({length: shownYears}, (_, index) => {
                const shownYear = today.getFullYear() - index
                return {
                  key: String(shownYear),
                  label: String(shownYear),
                  onPress: () => setYear(shownYear),
                }
              })}
              testID="year-picker"
              value={String(year)}
            />
          </View>
        </View>
        <NewZorviButton
          label={t('shared:done')}
          onPress={() => {
            onUpdate(month, year)
            onDismiss()
          }}
        />
      </View>
    </ZorviModal>
  )
}

const styles = StyleSheet.create({
  box: {maxWidth: 300, width: '100%'},
  cell: {flex: 1},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING / 2},
})
