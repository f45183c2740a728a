import {useState} from 'react'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {
  selectUserInteractions,
  selectUserInteractionsLoaded,
} from '@/model/analytics/userEventsSelectors'
import {selectActiveUserId, selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import type {VerificationAdapter} from '@/model/auth/phoneVerification/VerificationAdapter'
import {selectActiveUserCreationTimestamp} from '@/model/auth/settings/userSettingsSelectors'
import {useHasOpenOverlay} from '@/ui/overlays/layers/openOverlays'
import {isNudgeDue, nudgeInterval} from './nudgeRules'
import {useDefaultSupportedCountryCode} from './number/useDefaultSupportedCountryCode'
import {PhoneVerificationDialog} from './PhoneVerificationDialog'

/** Computed once at app start, so that the dialog doesn't open just because time has passed. */
const cutOff = Date.now() - nudgeInterval

/** Asks users without a phone number to add one. */
export function PhoneNumberVerificationNudge({
  verificationAdapter,
}: {
  verificationAdapter: VerificationAdapter
}) {
  const {E2E_TEST_MODE = false} = useZorviConfig()
  const country = useDefaultSupportedCountryCode()
  const isDue = isNudgeDue(
    {
      accountCreatedAt: useSelector(selectActiveUserCreationTimestamp),
      authPhoneNumber: useSelector(selectAuthPhoneNumber),
      country,
      impressions:
        useSelector(selectUserInteractions)[AnalyticsEvent.PhoneVerification_NudgeImpression],
      impressionsLoaded: useSelector(selectUserInteractionsLoaded),
      isTestBuild: E2E_TEST_MODE,
      userId: useSelector(selectActiveUserId),
    },
    cutOff,
  )
  const isBusy = useHasOpenOverlay()
  const [wasOffered, setWasOffered] = useState(false)
  const [visible, setVisible] = useState(false)
  // Opening the dialog counts as an impression, after which it is no longer due. It stays open anyway.
  if (isDue && !wasOffered && !isBusy) {
    setWasOffered(true)
    setVisible(true)
  }
  if (!isDue && wasOffered) setWasOffered(false)

  return (
    <PhoneVerificationDialog
      onDismiss={() => setVisible(false)}
      verificationAdapter={verificationAdapter}
      visible={visible}
    />
  )
}
