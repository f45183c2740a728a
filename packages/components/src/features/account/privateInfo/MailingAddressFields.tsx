import {StyleSheet, View} from 'react-native'
import {isJapanese} from '@/translations/isJapanese'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {hasStateCodes} from './fieldOrder'
import {TextField} from './privateInfoFields'

/** Japanese addresses start with the postal code and the prefecture. */
export function MailingAddressFields() {
  const {t} = useTranslation()
  const street = (
    <View key="street" style={styles.group}>
      <TextField
        autoComplete="street-address"
        label={t('newMemberOnboardings:streetAddress')}
        name="addressLine1"
        placeholder={t('newMemberOnboardings:streetAddressPlaceholder')}
        testID={TestId.PrivateInfo_MailingAddressLine1}
        textContentType="streetAddressLine1"
      />
      <TextField
        accessibilityLabel={t('newMemberOnboardings:streetAddress2Placeholder')}
        name="addressLine2"
        placeholder={t('newMemberOnboardings:streetAddress2Placeholder')}
        testID={TestId.PrivateInfo_MailingAddressLine2}
        textContentType="streetAddressLine2"
      />
    </View>
  )
  const city = (
    <TextField
      key="city"
      label={t('newMemberOnboardings:city')}
      name="addressCity"
      placeholder={t('newMemberOnboardings:cityPlaceholder')}
      testID={TestId.PrivateInfo_MailingAddressCity}
      textContentType="addressCity"
    />
  )
  const state = (
    <View key="state" style={styles.cell}>
      <TextField
        autoCapitalize={hasStateCodes() ? 'characters' : 'words'}
        autoComplete="postal-address-region"
        label={t('newMemberOnboardings:state')}
        maxLength={hasStateCodes() ? 2 : undefined}
        name="addressState"
        placeholder={t('newMemberOnboardings:statePlaceholder')}
        testID={TestId.PrivateInfo_MailingAddressState}
        textContentType="addressState"
      />
    </View>
  )
  const zip = (
    <View key="zip" style={styles.cell}>
      <TextField
        autoComplete="postal-code"
        label={t('newMemberOnboardings:zip')}
        name="addressZip"
        placeholder={t('newMemberOnboardings:zipPlaceholder')}
        returnKeyType={isJapanese() ? 'next' : 'done'}
        testID={TestId.PrivateInfo_MailingAddressZip}
        textContentType="postalCode"
      />
    </View>
  )
  const region = (
    <View key="region" style={styles.row}>
      {isJapanese() ? [zip, state] : [state, zip]}
    </View>
  )
  return isJapanese() ? [region, city, street] : [street, city, region]
}

const styles = StyleSheet.create({
  cell: {flex: 1},
  group: {gap: StyleConstants.SPACING / 2},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING / 2},
})
