import {StyleSheet, View} from 'react-native'
import {isJapanese} from '@/translations/isJapanese'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {birthdayOrder} from './fieldOrder'
import {DigitField, Label} from './privateInfoFields'

const birthdayParts = {
  day: {
    autoComplete: 'birthdate-day',
    digits: 2,
    name: 'birthDay',
    placeholder: 'DD',
    testID: TestId.PrivateInfo_BirthDay,
  },
  month: {
    autoComplete: 'birthdate-month',
    digits: 2,
    name: 'birthMonth',
    placeholder: 'MM',
    testID: TestId.PrivateInfo_BirthMonth,
  },
  year: {
    autoComplete: 'birthdate-year',
    digits: 4,
    name: 'birthYear',
    placeholder: 'YYYY',
    testID: TestId.PrivateInfo_BirthYear,
  },
} as const

export function BirthdayFields() {
  const {t} = useTranslation()
  return (
    <View>
      <Label>{t('newMemberOnboardings:birthday')}</Label>
      <View style={styles.row}>
        {birthdayOrder().map(part => {
          const {placeholder, ...field} = birthdayParts[part]
          const label = t(`newMemberOnboardings:${part}`)
          return (
            <View key={part} style={styles.cell}>
              <DigitField
                {...field}
                label={label}
                // In Japanese, the label above the field already says year, month or day.
                placeholder={isJapanese() ? '' : placeholder}
              />
            </View>
          )
        })}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  cell: {flex: 1},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING / 2},
})
