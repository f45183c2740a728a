import Phone from 'lucide-react-native/icons/phone'
import type {ComponentProps} from 'react'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {accountTipLimits, useNeedsPhoneNumber} from './accountTips'

export function AddPhoneNumberNotification(props: Partial<ComponentProps<typeof DismissableTip>>) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <DismissableTip
      {...accountTipLimits}
      Icon={Phone}
      enabled={useNeedsPhoneNumber()}
      header={t('trustSafety:phoneVerification.title')}
      iconSize="medium"
      onPress={() => navigation.goToUserSettings_PhoneNumberVerificationScreen()}
      text={t('trustSafety:phoneVerification.subhead')}
      userInteractionId="UserSettings_PhoneTipImpression"
      variant="vibrant"
      {...props}
    />
  )
}
