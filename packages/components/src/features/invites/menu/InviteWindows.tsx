import type {EventRecord} from '@/model/events/eventRecords'
import {ContactsSheet} from '../contacts/ContactsSheet'
import {EmailInviteModal} from '../email/EmailInviteModal'
import {GroupQrCodeModal} from './GroupQrCodeModal'
import type {InviteChannels} from './useInviteChannels'

type InviteWindowsProps = {
  channels: InviteChannels
  communityId: string
  context: string
  event?: EventRecord | null
}

/** The windows of the invite channels. Rendered outside the menu, so that they stay when it closes. */
export function InviteWindows({channels, communityId, context, event}: InviteWindowsProps) {
  const {closeWindow, inviteId, loggingParams, openWindow, qrLink} = channels
  return (
    <>
      <GroupQrCodeModal
        communityId={communityId}
        event={event}
        link={qrLink}
        onDismiss={closeWindow}
        visible={openWindow === 'qr'}
      />
      <EmailInviteModal
        communityId={communityId}
        context={context}
        eventId={event?.eventId ?? ''}
        inviteId={inviteId}
        inviteType={loggingParams.inviteType}
        onDismiss={closeWindow}
        visible={openWindow === 'email'}
      />
      <ContactsSheet
        context={context}
        loggingParams={loggingParams}
        onDismiss={closeWindow}
        visible={openWindow === 'contacts'}
      />
    </>
  )
}
