import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {PriceInput} from '@/features/payments/money/PriceInput'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {readCents} from '@/model/payments/money/priceText'
import {useTranslation} from '@/translations/useTranslation'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {
  AbsorbFees,
  BankAccount,
  CancellationPolicy,
  LargePaymentsPrompt,
  type PaymentTermsProps,
} from './paymentTerms'

type EditEventTicketsProps = PaymentTermsProps & {
  currency: string
  onChangePrice: (priceInCents: number) => void
  priceInCents: number
}

/** The single price of an event from before registration types. */
export function EditEventTickets(props: EditEventTicketsProps) {
  const {absorbFees, currency, onChangePrice, priceInCents} = props
  const {communityId} = useContext(CommunityContext)
  const {t} = useTranslation()
  return (
    <View style={styles.section}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('events:tickets')}
      </ZorviTypography>
      <SwitchControl
        description={t('events:collectPaymentsForThisEvent')}
        onValue={isOn => {
          if (!isOn) onChangePrice(0)
        }}
        testID={TestId.EditEvent_ToggleTickets}
        title={t('events:setAsPaid')}
        value={priceInCents > 0}
      />
      <PriceInput
        absorbFees={absorbFees}
        communityId={communityId}
        context="event"
        currency={currency}
        onChange={text => onChangePrice(readCents(text, currency))}
        placeholder={t('events:memberPrice')}
        testID={TestId.EditEvent_PriceInput}
        value={
          priceInCents > 0 ? CurrencyUtils.ConvertToBasicUnit(priceInCents, currency) : undefined
        }
      />
      {priceInCents > 0 && (
        <>
          <AbsorbFees {...props} />
          <View style={styles.note}>
            <LargePaymentsPrompt />
          </View>
          <CancellationPolicy {...props} />
          <BankAccount {...props} />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  note: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    padding: StyleConstants.SPACING,
  },
  section: {gap: 12},
})
