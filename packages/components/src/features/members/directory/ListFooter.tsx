import Share from 'lucide-react-native/icons/share'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {ContactsPicture} from '@/features/invites/contacts/ContactsPicture'
import {InviteMembersMenu} from '@/features/invites/menu/InviteMembersMenu'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'
import {useDemo} from '@/ui/demo/DemoContext'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'

/** Invites more people, below the last member. */
export function ListFooter() {
  const {t} = useTranslation()
  const {isDemo} = useDemo()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const canInvite = useHasRolePermission({communityId, permission: 'invitesCreate'})
  const [isInviting, startInviting, stopInviting] = useZorviDialogState()
  return (
    <View style={styles.footer}>
      {canInvite && !isDemo && (
        <>
          <NewZeroStateCard
            body={t('members:startByAddingMembers')}
            buttonIcon={Share}
            buttonLabel={t('invites:invite')}
            buttonMode="contained"
            buttonOnPress={startInviting}
            image={<ContactsPicture />}
            title={t('members:inviteYourPeople', {
              communityName: communityProfile?.communityName ?? '',
            })}
          />
          <InviteMembersMenu
            context="membersZeroState"
            onDismiss={stopInviting}
            visible={isInviting}
          />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  footer: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingBottom: 100,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: 48,
    width: '100%',
  },
})
