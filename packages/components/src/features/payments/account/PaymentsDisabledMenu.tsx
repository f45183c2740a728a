import {StyleSheet, Text, View} from 'react-native'
import type {PaymentsDisabledReason} from '@/model/payments/account/accountRules'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'

type PaymentsDisabledMenuProps = {
  onDismiss?: () => void
  reason: PaymentsDisabledReason | null
  visible: boolean
}

const explanations: Record<PaymentsDisabledReason, TextKey> = {
  testModeMismatch: 'payments:testModeMismatch',
}

export function PaymentsDisabledMenu({onDismiss, reason, visible}: PaymentsDisabledMenuProps) {
  const {t} = useTranslation()
  return (
    <ZorviContextualMenu
      accessibilityLabel={t('payments:unavailable')}
      onDismiss={onDismiss}
      visible={visible}
    >
      <View style={styles.content}>
        <Text role="heading" style={TextStyles.h6}>
          {t('payments:unavailable')}
        </Text>
        <Text style={TextStyles.body1}>{reason ? t(explanations[reason]) : ''}</Text>
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  content: {height: 200, justifyContent: 'center', margin: StyleConstants.SPACING},
})
