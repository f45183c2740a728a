import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {t} from '@/translations/translate'
import {ZorviMaskInput} from '@/ui/inputs/ZorviMaskInput'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {isPaymentServiceAvailable} from './paymentService'
import {clearTypedCard, storeTypedCard} from './typedCard'

const digits = (count: number) => Array<RegExp>(count).fill(/\d/)
const numberMask = [...digits(4), ' ', ...digits(4), ' ', ...digits(4), ' ', ...digits(4)]
const expiryMask = [/[01]/, /\d/, '/', ...digits(2)]

/** The card form where Stripe's isn't available. The README lists test cards. */
export function LocalCardForm() {
  const [card, setCard] = useState({cvc: '', expiry: '', number: ''})
  useEffect(() => storeTypedCard(card), [card])
  useEffect(() => clearTypedCard, [])

  if (!isPaymentServiceAvailable()) {
    return (
      <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
        {t('payments:notAvailableHere')}
      </ZorviTypography>
    )
  }
  return (
    <View style={styles.form}>
      <ZorviMaskInput
        accessibilityLabel={t('payments:cardNumber')}
        autoComplete="cc-number"
        inputMode="numeric"
        mask={numberMask}
        onChangeText={number => setCard({...card, number})}
        placeholder={t('payments:cardNumber')}
        testID="card-number"
        value={card.number}
      />
      <View style={styles.row}>
        <ZorviMaskInput
          accessibilityLabel={t('payments:cardExpiry')}
          autoComplete="cc-exp"
          containerStyle={styles.half}
          inputMode="numeric"
          mask={expiryMask}
          onChangeText={expiry => setCard({...card, expiry})}
          placeholder={t('payments:cardExpiryPlaceholder')}
          testID="card-expiry"
          value={card.expiry}
        />
        <ZorviMaskInput
          accessibilityLabel={t('payments:cardCode')}
          autoComplete="cc-csc"
          containerStyle={styles.half}
          inputMode="numeric"
          mask={digits(4)}
          onChangeText={cvc => setCard({...card, cvc})}
          placeholder="CVC"
          testID="card-cvc"
          value={card.cvc}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  form: {gap: 8},
  half: {flex: 1},
  row: {flexDirection: 'row', gap: 8},
})
