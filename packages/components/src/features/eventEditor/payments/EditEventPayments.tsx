import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {FeesLink} from '@/features/payments/money/FeesLink'
import type {EventRegistrationType} from '@/model/events/eventRecords'
import {registrationTypeName} from '@/model/events/rules/registrationTypeName'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {usePricePayout} from '@/model/payments/money/usePricePayout'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {EventForm} from '../eventForm'
import {SectionIntro} from '../SectionIntro'
import {
  AbsorbFees,
  BankAccount,
  CancellationPolicy,
  LargePaymentsPrompt,
  type PaymentTermsProps,
} from './paymentTerms'

type EditEventPaymentsProps = PaymentTermsProps & {
  currency: string
  registrationTypes: EventForm['registrationTypes']
}

/** Shows what attendees pay and what the group receives, for events whose registration types have prices. */
export function EditEventPayments(props: EditEventPaymentsProps) {
  const {absorbFees, currency, registrationTypes} = props
  const {t} = useTranslation()
  return (
    <View style={styles.section}>
      <SectionIntro help={t('events:paymentsHelperText')} title={t('events:payments')} />
      <AbsorbFees {...props} />
      <View style={styles.box}>
        {Object.entries(registrationTypes).map(([id, registrationType]) =>
          registrationType.priceInCents ? (
            <RegistrationPriceBreakdown
              absorbFees={absorbFees}
              currency={registrationType.currency || currency}
              key={id}
              registrationType={registrationType}
            />
          ) : null,
        )}
        <FeesLink style={styles.underlined} />
        <LargePaymentsPrompt />
      </View>
      <BankAccount {...props} />
      <CancellationPolicy {...props} />
    </View>
  )
}

type RegistrationPriceBreakdownProps = {
  absorbFees: boolean
  currency: string
  registrationType: EventRegistrationType
}

const highlight = {highlight: <ZorviTypography variant="body2-medium" />}

function RegistrationPriceBreakdown(props: RegistrationPriceBreakdownProps) {
  const {absorbFees, currency, registrationType} = props
  const {communityId} = useContext(CommunityContext)
  const {i18n, t} = useTranslation()
  const {name, priceInCents = 0} = registrationType
  const {grossPrice, netPrice} = usePricePayout({
    communityId,
    context: 'event',
    currency,
    value: CurrencyUtils.ConvertToBasicUnit(priceInCents, currency),
  })
  const price = CurrencyUtils.Format(priceInCents, i18n.language, currency)
  return (
    <View>
      <ZorviTypography variant="body1-medium">
        {registrationTypeName(name) || t('events:rsvpGoing')}
      </ZorviTypography>
      <ZorviTypography variant="body2-regular">
        <TranslatedMarkup
          components={highlight}
          i18nKey="payments:attendeePays"
          values={{price: absorbFees ? price : grossPrice}}
        />
        {' | '}
        <TranslatedMarkup
          components={highlight}
          i18nKey="payments:groupReceives"
          values={{price: absorbFees ? netPrice : price}}
        />
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  box: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
  },
  section: {gap: 12},
  underlined: {textDecorationLine: 'underline'},
})
