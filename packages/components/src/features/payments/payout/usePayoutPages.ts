import {useRef, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {reserveWindow} from '@/model/navigation/reserveWindow'
import {encodeOauthMetadataToUrl, type OAuthMetadata} from '@/model/payments/oauthMetadata'
import {useTranslation} from '@/translations/useTranslation'
import {useDemo} from '@/ui/demo/DemoContext'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'

/** Which control of the app leads to the payout account. */
export type PayoutMode = 'adminSettings' | 'eventCreate'

export type PayoutPagesProps = {
  /** Asks for a link to the account's dashboard, which is good for one use. */
  fetchDashboardLink?: () => Promise<string>
  /** where a group without an account links one */
  oauthUrl?: string
  /**
   * Answers what the person goes on with when they come back; may save that first. Null keeps them
   * here.
   */
  resolveOAuthMetadata?: () => OAuthMetadata | Promise<OAuthMetadata | null | undefined> | undefined
  /** Announces the link to the back end, which compares it when the person comes back. */
  saveOAuthSecret?: () => Promise<void>
  /** Has the back end look the account up again. */
  sync?: () => void
}

/** The two pages of the provider on which a group's leader links the account and looks after it. */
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
