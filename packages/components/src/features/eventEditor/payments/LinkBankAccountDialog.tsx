import Landmark from 'lucide-react-native/icons/landmark'
import {useEffect} from 'react'
import {usePayoutAccount} from '@/features/payments/payout/usePayoutAccount'
import {usePayoutPages} from '@/features/payments/payout/usePayoutPages'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventRecord} from '@/model/events/eventRecords'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {StripeAccountStatus} from '@/model/payments/account/accountRules'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {IconModal} from '@/ui/overlays/dialogs/IconModal'
import {TestId} from '@/ui/testIds/TestId'

/** Tells the app to reopen this event when the user returns from linking a Stripe account. */
export type OAuthResumeDirective = {communityId: string; eventId: string; type: 'resume-draft'}

type EventToPublish = {
  event: Pick<EventRecord, 'priceInCents' | 'registrationTypes'> | null
  stripeAccountStatus: StripeAccountStatus
}

/** The event is paid, but the group has no Stripe account. */
export const requiresBankLinkToPublish = ({event, stripeAccountStatus}: EventToPublish) =>
  stripeAccountStatus === StripeAccountStatus.DOES_NOT_EXIST && IsPaidEvent(event)

export type BankLinkDismissal = {
  metadata?: OAuthResumeDirective | null
  source: 'link-account' | 'save-draft'
}

type LinkBankAccountDialogProps = {
  communityId: string
  /** The calling screen, for analytics. */
  context?: string
  /** False for published events. */
  hasDraftChoice?: boolean
  onDismiss: (dismissal?: BankLinkDismissal) => void
  /** Returns null if the event couldn't be saved; the account page doesn't open then. */
  resolveOAuthMetadata: () => Promise<OAuthResumeDirective | null>
  visible: boolean
}

/** Offers to link the group's Stripe account, which is required to publish a paid event. */
export function LinkBankAccountDialog({
  communityId,
  context,
  hasDraftChoice = true,
  onDismiss,
  resolveOAuthMetadata,
  visible,
}: LinkBankAccountDialogProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const {view} = usePayoutAccount(communityId)
  const mayLink = useHasRolePermission({communityId, permission: 'admin'})
  const dismiss = (dismissal?: BankLinkDismissal) => {
    logger.logEvent(AnalyticsEvent.Events_LinkBankDialogDismiss, {
      context,
      source: dismissal?.source,
    })
    onDismiss(dismissal)
  }
  const {connect, isBusy} = usePayoutPages({
    ...view,
    mode: 'eventCreate',
    resolveOAuthMetadata: async () => {
      const metadata = await resolveOAuthMetadata()
      dismiss({metadata, source: 'link-account'})
      return metadata
    },
  })
  useEffect(() => {
    if (visible) logger.logEvent(AnalyticsEvent.Events_LinkBankDialogImpression, {context})
  }, [context, logger, visible])

  return (
    <IconModal
      Icon={Landmark}
      actions={[
        ...(mayLink
          ? [
              {
                busy: isBusy || !view.oauthUrl,
                key: 'link-account',
                label: t('events:linkBankAccountAlert.confirmCta'),
                onPress: connect,
                testID: TestId.EditEvent_LinkAccountModalLinkAccountButton,
              },
            ]
          : []),
        ...(hasDraftChoice
          ? [
              {
                disabled: isBusy,
                key: 'save-draft',
                label: t('events:linkBankAccountAlert.saveDraftCta'),
                mode: 'outlined' as const,
                onPress: () => dismiss({source: 'save-draft'}),
                testID: TestId.EditEvent_LinkAccountModalSaveDraftButton,
              },
            ]
          : []),
        ...(mayLink || hasDraftChoice
          ? []
          : [{key: 'close', label: t('shared:close'), onPress: () => dismiss()}]),
      ]}
      body={t(mayLink ? 'events:linkBankAccountAlert.body' : 'events:linkBankAccountAskAdmin')}
      dismissible={!isBusy}
      onDismiss={() => dismiss()}
      title={t('events:linkBankAccountAlert.title')}
      visible={visible}
    />
  )
}
