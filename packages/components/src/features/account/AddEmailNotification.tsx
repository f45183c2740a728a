import Mail from 'lucide-react-native/icons/mail'
import type {ComponentProps} from 'react'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {accountTipLimits, useNeedsEmail} from './accountTips'

export function AddEmailNotification(props: Partial<ComponentProps<typeof DismissableTip>>) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <DismissableTip
      {...accountTipLimits}
      Icon={Mail}
      enabled={useNeedsEmail()}
      header={t('userSettings:secureAccountTooltipHeader')}
      iconSize="medium"
      onPress={() => navigation.goToUserSettings_ChangeLoginScreen()}
      text={t('userSettings:secureAccountTooltipBody_Email')}
      userInteractionId="UserSettings_EmailTipImpression"
      variant="vibrant"
      {...props}
    />
  )
}
