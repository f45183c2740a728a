import {setStringAsync} from 'expo-clipboard'
import {useState} from 'react'
import {AnalyticsEvent} from '../../../model/analytics/AnalyticsEvent'
import {useLoggingService} from '../../../model/analytics/LoggingContext'
import type {EventRecord} from '../../../model/events/eventRecords'
import type {CommunityProfileRecord} from '../../../model/groups/profile/communityProfileRecord'
import type {InviteChannel} from '../../../model/invites/personalInvite'
import {openShareSheet} from '../../../model/invites/shareSheet'
import {useTranslation} from '../../../translations/useTranslation'
import {useShowSnackbar} from '../../../ui/overlays/snackbar/useShowSnackbar'
import {usePersonalInviteLink} from '../usePersonalInviteLink'

type InviteWindow = 'contacts' | 'email' | 'qr'

type InviteChannelsInput = {
  communityProfile: CommunityProfileRecord | null
  context: string
  event?: EventRecord | null
  inviteType: string
}

/**
 * The ways to pass one invitation on. Its record is stored before anybody gets the link; where that
 * fails, the person hears of it and nothing goes out.
 */
export const useInviteChannels = ({
  communityProfile,
  context,
  event,
  inviteType,
}: InviteChannelsInput) => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const link = usePersonalInviteLink({communityProfile, event, source: context})
  const {inviteId, inviteLink, saveInvite} = link
  const [busyChannel, setBusyChannel] = useState<InviteChannel>()
  const [openWindow, setOpenWindow] = useState<InviteWindow>()
  const loggingParams = {context, inviteType}

  const passOn = async (channel: InviteChannel, go: (link: string) => Promise<unknown> | void) => {
    setBusyChannel(channel)
    try {
      await go(await saveInvite(channel))
      return true
    } catch {
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
      return false
    } finally {
      setBusyChannel(undefined)
    }
  }

  return {
    busyChannel,
    closeWindow: () => setOpenWindow(undefined),
    generateLink: link.generateLink,
    inviteId,
    inviteLink,
    isReady: inviteId !== '' && inviteLink !== '',
    loggingParams,
    openWindow,

    /** Answers whether the link is on the clipboard. */
    copy: () =>
      passOn('copy', async copiedLink => {
        await setStringAsync(copiedLink)
        logger.logEvent(AnalyticsEvent.Invite_Copy, loggingParams)
        showSnackbar({text: t('invites:inviteLinkCopied')})
      }),
    email: () => {
      logger.logEvent(AnalyticsEvent.INVITE_EMAIL_START, loggingParams)
      setOpenWindow('email')
    },
    // Each person there gets an invitation of their own.
    openContacts: () => setOpenWindow('contacts'),
    share: (message = '') =>
      passOn('share', async sharedLink => {
        logger.logEvent(AnalyticsEvent.Invite_ShareStart, loggingParams)
        const {activity, outcome} = await openShareSheet(sharedLink, message)
        if (outcome === 'copied') showSnackbar({text: t('invites:inviteLinkCopied')})
        if (outcome !== 'shared') return
        logger.logEvent(AnalyticsEvent.Invite_ShareComplete, {
          ...loggingParams,
          activityType: activity,
        })
      }),
    showQrCode: () =>
      passOn('qr', () => {
        logger.logEvent(AnalyticsEvent.INVITE_QR_CODE, loggingParams)
        setOpenWindow('qr')
      }),
  }
}

export type InviteChannels = ReturnType<typeof useInviteChannels>
