import {StyleSheet, Text, View} from 'react-native'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {TextStyles} from '../../../ui/look/textStyles'
import {ZorviContextualMenu} from '../../../ui/overlays/ZorviContextualMenu'
import type {PaymentsDisabledReason} from '../../../model/payments/account/accountRules'

type PaymentsDisabledMenuProps = {
  onDismiss?: () => void
  reason: PaymentsDisabledReason | null
  visible: boolean
}

const explanations: Record<PaymentsDisabledReason, string> = {
  testModeMismatch: 'Stripe test modes do not match between user and connected account.',
}

export const PaymentsDisabledMenu = ({onDismiss, reason, visible}: PaymentsDisabledMenuProps) => (
  <ZorviContextualMenu
    accessibilityLabel="Payments unavailable"
    onDismiss={onDismiss}
    visible={visible}
  >
    <View style={styles.content}>
      <Text role="heading" style={TextStyles.h6}>
        Payments unavailable
      </Text>
      <Text style={TextStyles.body1}>{reason ? explanations[reason] : ''}</Text>
    </View>
  </ZorviContextualMenu>
)

const styles = StyleSheet.create({
  content: {height: 200, justifyContent: 'center', margin: StyleConstants.SPACING},
})
