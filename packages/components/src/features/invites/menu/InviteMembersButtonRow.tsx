import Contact from 'lucide-react-native/icons/contact'
import Mail from 'lucide-react-native/icons/mail'
import QrCode from 'lucide-react-native/icons/qr-code'
import Share from 'lucide-react-native/icons/share'
import Share2 from 'lucide-react-native/icons/share-2'
import {useContext, useEffect} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {hasAddressBook} from '@/model/invites/contacts/addressBook'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {InviteWindows} from './InviteWindows'
import {useInviteChannels} from './useInviteChannels'

type InviteMembersButtonRowProps = {context: string; inviteType?: string}

/** Buttons for the channels to invite people to the current group, for members who may invite. */
export function InviteMembersButtonRow(props: InviteMembersButtonRowProps) {
  const {communityId} = useContext(CommunityContext)
  const canInvite = useHasRolePermission({communityId, permission: 'invitesCreate'})
  return canInvite ? <ButtonRow {...props} /> : null
}

function ButtonRow({context, inviteType = 'member'}: InviteMembersButtonRowProps) {
  const {t} = useTranslation()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const channels = useInviteChannels({communityProfile, context, inviteType})
  const {busyChannel, generateLink, isReady} = channels
  const hasGroup = communityProfile !== null

  useEffect(() => {
    // If this fails, the buttons stay busy.
    if (hasGroup && !isReady) generateLink().catch(() => undefined)
  }, [generateLink, hasGroup, isReady])

  const button = (Icon: ButtonIcon, label: string, onPress: () => unknown, isBusy = false) => (
    <ZorviIconButton
      Icon={Icon}
      backgroundColor={NewPalette.bg}
      busy={!isReady || isBusy}
      label={label}
      onPress={() => void onPress()}
      style={styles.button}
    />
  )
  return (
    <View>
      <HorizontalSeparator />
      <View style={styles.row}>
        {hasAddressBook() && button(Contact, t('invites:contacts'), channels.openContacts)}
        {button(
          Platform.OS === 'android' ? Share2 : Share,
          t('shared:share'),
          () => channels.share(),
          busyChannel === 'share',
        )}
        {button(QrCode, t('shared:qrCode'), channels.showQrCode, busyChannel === 'qr')}
        {button(Mail, t('invites:email'), channels.email)}
      </View>
      <HorizontalSeparator />
      <InviteWindows channels={channels} communityId={communityId} context={context} />
    </View>
  )
}

const styles = StyleSheet.create({
  button: {flex: 1, maxWidth: 100},
  row: {flexDirection: 'row', gap: StyleConstants.SPACING / 2, justifyContent: 'center'},
})
