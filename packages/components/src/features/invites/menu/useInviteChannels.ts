import {useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventRecord} from '@/model/events/eventRecords'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import type {InviteChannel} from '@/model/invites/personalInvite'
import {openShareSheet} from '@/model/invites/shareSheet'
import {useTranslation} from '@/translations/useTranslation'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {usePersonalInviteLink} from '../usePersonalInviteLink'

type InviteWindow = 'contacts' | 'email' | 'qr'

type InviteChannelsInput = {
  communityProfile: CommunityProfileRecord | null
  context: string
  event?: EventRecord | null
  inviteType: string
}

/**
 * The channels to share an invitation. Copying and the QR code store the invitation first, and show an error
 * if that fails. The share sheet stores it afterwards, because the user may dismiss the sheet.
 */
export const useInviteChannels = ({
  communityProfile,
  context,
  event,
  inviteType,
}: InviteChannelsInput) => {
  const {t} = useTranslation()
  const copyText = useCopyText()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const link = usePersonalInviteLink({communityProfile, event, source: context})
  const {inviteId, inviteLink, prepareLink, saveInvite} = link
  // If the target changes while the QR code is open, for example its name, `inviteLink` is a new link whose
  // invitation isn't stored.
  const [qrLink, setQrLink] = useState('')
  const [busyChannel, setBusyChannel] = useState<InviteChannel>()
  const [openWindow, setOpenWindow] = useState<InviteWindow>()
  const loggingParams = {context, inviteType}

  const runChannel = async (channel: InviteChannel, action: () => Promise<unknown>) => {
    setBusyChannel(channel)
    try {
      await action()
    } catch {
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    } finally {
      setBusyChannel(undefined)
    }
  }

  return {
    busyChannel,
    closeWindow: () => setOpenWindow(undefined),
    generateLink: link.generateLink,
    inviteId,
    isReady: inviteId !== '' && inviteLink !== '',
    loggingParams,
    openWindow,
    qrLink,

    /** Returns whether the link was copied. */
    copy: async () => {
      setBusyChannel('copy')
      const isCopied = await copyText(saveInvite('copy'))
      setBusyChannel(undefined)
      if (!isCopied) return false
      logger.logEvent(AnalyticsEvent.Invite_Copy, loggingParams)
      showSnackbar({text: t('invites:inviteLinkCopied')})
      return true
    },
    email: () => {
      logger.logEvent(AnalyticsEvent.INVITE_EMAIL_START, loggingParams)
      setOpenWindow('email')
    },
    openContacts: () => {
      setOpenWindow('contacts')
      // A failure can be ignored, because each contact gets a separate invitation.
      saveInvite('contacts').catch(() => undefined)
    },
    share: (message = '') =>
      runChannel('share', async () => {
        const start = async () => {
          const sharedLink = await prepareLink()
          logger.logEvent(AnalyticsEvent.Invite_ShareStart, loggingParams)
          return sharedLink
        }
        const {activity, outcome} = await openShareSheet(start(), message)
        if (outcome === 'dismissed') return
        await saveInvite('share')
        if (outcome === 'copied') return showSnackbar({text: t('invites:inviteLinkCopied')})
        logger.logEvent(AnalyticsEvent.Invite_ShareComplete, {
          ...loggingParams,
          activityType: activity,
        })
      }),
    showQrCode: () =>
      runChannel('qr', async () => {
        setQrLink(await saveInvite('qr'))
        logger.logEvent(AnalyticsEvent.INVITE_QR_CODE, loggingParams)
        setOpenWindow('qr')
      }),
  }
}

export type InviteChannels = ReturnType<typeof useInviteChannels>
