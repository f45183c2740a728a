import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {NewPalette} from '@/ui/look/palette'
import {
  useAccountTipCounters,
  useAddEmailNotificationEligibility,
  useAddPhoneNumberNotificationEligibility,
} from '../accountTips'

/** Badge on the settings button when something in the settings needs attention. */
export function UserSettingNotificationBadge() {
  useAccountTipCounters()
  const {incompletePayments} = useSelector(selectInAppBadges)
  const needsEmail = useAddEmailNotificationEligibility({
    userInteractionId: 'UserSettings_EmailTipImpression',
  })
  const needsPhoneNumber = useAddPhoneNumberNotificationEligibility({
    userInteractionId: 'UserSettings_PhoneTipImpression',
  })
  if (!incompletePayments && !needsEmail && !needsPhoneNumber) return null
  return (
    <GreenBadge backgroundColor={NewPalette.error.base} containerStyle={styles.badge} size="tiny" />
  )
}

const styles = StyleSheet.create({
  badge: {borderColor: NewPalette.white, borderWidth: 1, position: 'absolute', right: 0, top: 0},
})
