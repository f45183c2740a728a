import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Clock from 'lucide-react-native/icons/clock'
import {StyleSheet, View} from 'react-native'
import type {StripeAccountRecord} from '@/model/payments/paymentRecords'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {findCapabilityWarning} from './accountDescription'

/** Warns if an account can't take payments or pay out yet. Renders nothing for a verified account. */
export function CapabilityNote({account}: {account: StripeAccountRecord}) {
  const warning = findCapabilityWarning(account)
  if (!warning) return null
  const isAttention = warning === 'attention'
  const Icon = isAttention ? CircleAlert : Clock
  const color = isAttention ? NewPalette.error.base : NewPalette.grey[500]
  return (
    <PayoutNote
      Icon={Icon}
      color={color}
      text={t(isAttention ? 'payments:requiresAttention' : 'payments:verificationPending')}
    />
  )
}

type PayoutNoteProps = {Icon: typeof Clock; color: string; text: string}

export const PayoutNote = ({Icon, color, text}: PayoutNoteProps) => (
  <View style={styles.note}>
    <Icon color={color} size={20} />
    <ZorviTypography color={color} style={styles.text} variant="body2-regular">
      {text}
    </ZorviTypography>
  </View>
)

const styles = StyleSheet.create({
  note: {alignItems: 'flex-start', flexDirection: 'row', gap: 8, paddingTop: 12},
  text: {flex: 1},
})
