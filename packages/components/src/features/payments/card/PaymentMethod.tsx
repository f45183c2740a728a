import FontAwesome from '@expo/vector-icons/FontAwesome'
import {StyleSheet, View} from 'react-native'
import type {PaymentMethodRecord} from '@/model/payments/paymentRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ResolveStripeCardFromPaymentMethod} from './cardRules'

const logos = {
  'American Express': 'cc-amex',
  'Diners Club': 'cc-diners-club',
  Discover: 'cc-discover',
  JCB: 'cc-jcb',
  Mastercard: 'cc-mastercard',
  Visa: 'cc-visa',
} as const

const hasLogo = (brand: string): brand is keyof typeof logos => Object.hasOwn(logos, brand)

/** A card's logo, last digits and expiry date. */
export function PaymentMethod({
  paymentMethod,
}: {
  paymentMethod: PaymentMethodRecord | null | undefined
}) {
  const {t} = useTranslation()
  const card = ResolveStripeCardFromPaymentMethod(paymentMethod)
  const brand = card?.brand ?? ''
  return (
    <View style={styles.row}>
      <FontAwesome
        aria-hidden={!hasLogo(brand)}
        aria-label={brand}
        color={NewPalette.fg}
        name={hasLogo(brand) ? logos[brand] : 'credit-card'}
        role="img"
        size={30}
        style={styles.logo}
      />
      <ZorviTypography style={styles.text}>
        {paymentMethod
          ? t('payments:cardSummary', {
              last4: card?.last4 || '????',
              month: card?.expiresMonth || '??',
              year: card?.expiresYear || '??',
            })
          : t('payments:noMethod')}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  logo: {flexShrink: 0},
  row: {...ViewStyles.Row, flexGrow: 1, flexShrink: 1, gap: 8},
  text: {flexShrink: 1},
})
