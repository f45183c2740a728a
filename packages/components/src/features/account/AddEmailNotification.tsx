import Mail from 'lucide-react-native/icons/mail'
import type {ComponentProps} from 'react'
import {DismissableTip} from '../../ui/tips/DismissableTip'
import {useTranslation} from '../../translations/useTranslation'
import {accountTipLimits, useNeedsEmail} from './accountTips'
import {useZorviNavigation} from '../../model/navigation/useZorviNavigation'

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
