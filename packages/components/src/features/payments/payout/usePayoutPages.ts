import {useRef, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {reserveWindow} from '@/model/navigation/reserveWindow'
import {encodeOauthMetadataToUrl, type OAuthMetadata} from '@/model/payments/oauthMetadata'
import {useTranslation} from '@/translations/useTranslation'
import {useDemo} from '@/ui/demo/DemoContext'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

/** Where the app shows the payout account. */
export type PayoutMode = 'adminSettings' | 'eventCreate'

export type PayoutPagesProps = {
  /** Fetches a link to the account's dashboard. Each link works only once. */
  fetchDashboardLink?: () => Promise<string>
  /** Stripe's page for linking an account */
  oauthUrl?: string
  /**
   * Returns what the user continues with after linking, and may save it first. Null cancels linking.
   */
  resolveOAuthMetadata?: () => OAuthMetadata | Promise<OAuthMetadata | null | undefined> | undefined
  /** Stores the OAuth secret, which the back end checks when the user comes back. */
  saveOAuthSecret?: () => Promise<void>
  /** Makes the back end refresh the account. */
  sync?: () => void
}

/** Opens Stripe's pages for linking and managing a payout account. */
export const usePayoutPages = ({
  fetchDashboardLink,
  mode,
  oauthUrl,
  resolveOAuthMetadata,
  saveOAuthSecret,
  sync,
}: PayoutPagesProps & {mode?: PayoutMode}) => {
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const logger = useLoggingService()
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()
  const isOpening = useRef(false)
  const [isBusy, setIsBusy] = useState(false)

  const open = async (findAddress: () => Promise<string>) => {
    if (isOpening.current) return
    isOpening.current = true
    setIsBusy(true)
    const page = reserveWindow()
    try {
      const address = await findAddress()
      if (address) page.show(address)
      else page.close()
    } catch (error) {
      page.close()
      logger.logError(error, 'failed to open the payout account')
      const payload = {
        text: t(refusalKey(error) ?? 'shared:genericErrorShort'),
        variant: 'danger',
      } as const
      snackbars({payload, type: 'show'})
    }
    isOpening.current = false
    setIsBusy(false)
  }

  return {
    connect: () => {
      logger.logEvent(AnalyticsEvent.PAYMENTS_SETUP, mode && {context: mode})
      if (!oauthUrl) return
      void open(async () => {
        const metadata = await resolveOAuthMetadata?.()
        if (metadata === null) return ''
        await saveOAuthSecret?.()
        return encodeOauthMetadataToUrl({metadata, oauthUrl})
      })
    },
    isBusy,
    manage: () => {
      if (isDemo) {
        showFeatureDisabledAlert()
        return
      }
      logger.logEvent(AnalyticsEvent.PAYMENTS_ACCOUNT_DASHBOARD)
      sync?.()
      if (fetchDashboardLink) void open(fetchDashboardLink)
    },
  }
}
