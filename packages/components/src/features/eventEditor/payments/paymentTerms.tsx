import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {LinkedBankAccount} from '@/features/payments/payout/LinkedBankAccount'
import {HumanReadableDateAndTime} from '@/model/events/rules/eventTexts'
import {BillingDate} from '@/model/events/rules/eventTimes'
import {useClock, useDeviceTimezone} from '@/model/time/useClock'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useLinkedStripeAccount} from '@/model/payments/account/useLinkedStripeAccount'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {TextStyles} from '@/ui/look/textStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type EventTimes, startOf} from '../eventForm'
import {readWholeNumber} from '../readWholeNumber'
import type {OAuthResumeDirective} from './LinkBankAccountDialog'

export type PaymentTermsProps = {
  absorbFees: boolean
  /** In hours before the event starts. */
  billingCutoff: number
  /** Attendees may have paid already, so the fee setting can't change. */
  isLocked: boolean
  onChangeAbsorbFees: (isOn: boolean) => void
  onChangeBillingCutoff: (hours: number) => void
  resolveOAuthMetadata: () => Promise<OAuthResumeDirective | null>
  times: EventTimes
}

export function AbsorbFees(props: PaymentTermsProps) {
  const {t} = useTranslation()
  return (
    <SwitchControl
      description={t('payments:absorbFeesDescription')}
      disabled={props.isLocked}
      onValue={props.onChangeAbsorbFees}
      testID={TestId.EditEvent_AbsorbFees}
      title={t('payments:absorbFees')}
      value={props.absorbFees}
    />
  )
}

export function LargePaymentsPrompt() {
  const navigation = useZorviNavigation()
  const highlight = (
    <ZorviTypography
      onPress={() => navigation.goToSupportChat()}
      role="link"
      style={[TextStyles.link, styles.underlined]}
      variant="body2-regular"
    />
  )
  return (
    <ZorviTypography variant="body2-regular">
      <TranslatedMarkup components={{highlight}} i18nKey="payments:largePaymentsPrompt" />
    </ZorviTypography>
  )
}

/** The group's bank account for payouts, or how to link one. */
export function BankAccount({resolveOAuthMetadata}: PaymentTermsProps) {
  const {communityId} = useContext(CommunityContext)
  const {account} = useLinkedStripeAccount(communityId)
  const mayManage = useHasRolePermission({communityId, permission: 'admin'})
  const howToLink = mayManage ? 'events:linkBankAccount' : 'events:linkBankAccountAskAdmin'
  const {t} = useTranslation()
  return (
    <>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('adminSettings:bankAccount')}
      </ZorviTypography>
      <ZorviTypography variant="body2-regular">
        {t(account ? 'events:automatedDeposits' : howToLink)}
      </ZorviTypography>
      {mayManage && (
        <LinkedBankAccount
          communityId={communityId}
          mode="eventCreate"
          resolveOAuthMetadata={resolveOAuthMetadata}
        />
      )}
    </>
  )
}

const bold = {bold: <ZorviTypography variant="body2-medium" />}

/** Registrations can be canceled until they are charged, at the billing cutoff. */
export function CancellationPolicy(props: PaymentTermsProps) {
  const {billingCutoff, onChangeBillingCutoff, times} = props
  const {communityProfile} = useContext(CommunityContext)
  const {t} = useTranslation()
  const event = {billingCutoffHours: billingCutoff, timestamp: startOf(times)}
  const billedAt = BillingDate(event, communityProfile).getTime()
  const isBilledAtOnce = useClock(now => billedAt < now)
  const viewerZone = useDeviceTimezone()
  const days = Math.floor(Math.max(0, billingCutoff) / 24)
  const hours = Math.max(0, billingCutoff) % 24
  return (
    <>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('events:cancellationPolicy')}
      </ZorviTypography>
      <ZorviTypography variant="body2-regular">
        {isBilledAtOnce ? (
          t('events:paymentsCollectedImmediatelyNoRefund')
        ) : (
          <TranslatedMarkup
            components={bold}
            i18nKey="events:paymentsCollectedOn"
            values={{
              date: HumanReadableDateAndTime(billedAt, viewerZone, times.timezone, true),
            }}
          />
        )}
      </ZorviTypography>
      <View style={styles.cutoff}>
        <TimeSpan
          label={t('shared:days')}
          onChange={text => onChangeBillingCutoff(readWholeNumber(text) * 24 + hours)}
          testID="EditEvent_CutoffDays"
          value={days}
        />
        <TimeSpan
          label={t('shared:hours')}
          onChange={text => onChangeBillingCutoff(days * 24 + Math.min(23, readWholeNumber(text)))}
          testID="EditEvent_CutoffHours"
          value={hours}
        />
      </View>
    </>
  )
}

type TimeSpanProps = {
  label: string
  onChange: (text: string) => void
  testID: string
  value: number
}

const TimeSpan = ({label, onChange, testID, value}: TimeSpanProps) => (
  <View style={styles.span}>
    <NewZorviTextInput
      accessibilityLabel={label}
      inputMode="numeric"
      maxLength={2}
      onChangeText={onChange}
      selectTextOnFocus
      testID={testID}
      value={String(value)}
    />
    <ZorviTypography align="center" variant="body2-regular">
      {label}
    </ZorviTypography>
  </View>
)

const styles = StyleSheet.create({
  cutoff: {flexDirection: 'row', gap: 12},
  span: {gap: 4, width: 72},
  underlined: {textDecorationLine: 'underline'},
})
