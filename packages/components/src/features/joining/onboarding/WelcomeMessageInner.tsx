import {useContext, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {UserProfileModal} from '@/features/members/memberModals'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {type MembersRootState, selectActiveCommunityMembers} from '@/model/members/memberSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {StepIntro} from '@/ui/flow/StepIntro'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type WelcomeMessageInnerProps = {greeterUserId: string; message: string}

export function WelcomeMessageInner({greeterUserId, message}: WelcomeMessageInnerProps) {
  const dispatch = useAppDispatch()
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const [isProfileVisible, showProfile, hideProfile] = useZorviDialogState()
  const greeterTitle = useSelector(
    (state: MembersRootState) => selectActiveCommunityMembers(state)[greeterUserId]?.title ?? '',
  )
  useEffect(() => {
    // The group's other members are only loaded once a screen lists them.
    void dispatch(MembersFirebase.LoadOneCommunityMember(communityId, greeterUserId))
  }, [communityId, dispatch, greeterUserId])
  return (
    <>
      <StepIntro title={`🎉  ${t('shared:welcome')}`} />
      {message !== '' && <ZorviTypography>{message}</ZorviTypography>}
      {greeterUserId !== '' && (
        <MemberListItemCompact
          avatarSize={32}
          fetchUserProfile
          onPress={showProfile}
          subtext={greeterTitle}
          userId={greeterUserId}
        />
      )}
      <UserProfileModal
        contextCommunityId={communityId}
        interactive={false}
        onDismiss={hideProfile}
        userId={greeterUserId}
        visible={isProfileVisible}
      />
    </>
  )
}
