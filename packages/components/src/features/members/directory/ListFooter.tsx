import Share from 'lucide-react-native/icons/share'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {DefaultPictures} from '../../../config/settings'
import {NewZeroStateCard} from '../../../ui/cards/NewZeroStateCard'
import {useDemo} from '../../../ui/demo/DemoContext'
import {useContentDimensions} from '../../../ui/layout/ContentDimensions'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ZorviImage} from '../../../ui/media/ZorviImage'
import {useZorviDialogState} from '../../../ui/overlays/useZorviDialogState'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {CommunityContext} from '../../groups/CommunityContext'
import {useHasRolePermission} from '../../roles/useHasRolePermission'
import {InviteMembersMenu} from '../../standIns/InviteMembersMenu'

/** After the last member: bring some more. */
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
            image={DefaultPictures.contacts ? <Illustration /> : undefined}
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

function Illustration() {
  const {matchXs} = useContentDimensions()
  const size = matchXs ? {height: 120, width: 340} : {height: 145, width: 375}
  return (
    <ZorviImage
      resizeHeight={2 * size.height}
      resizeMode="contain"
      resizeWidth={2 * size.width}
      style={[size, styles.illustration]}
      uri={DefaultPictures.contacts}
    />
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
  illustration: {maxWidth: '100%'},
})
