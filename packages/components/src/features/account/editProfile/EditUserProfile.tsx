import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserAboutMe,
  selectActiveUserFirstName,
  selectActiveUserInterests,
  selectActiveUserLastName,
  selectActiveUserProfilePhotoUri,
  selectUserSettings,
} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {PureEditUserProfile, type PureEditUserProfileProps} from './PureEditUserProfile'

type EditUserProfileProps = Pick<
  PureEditUserProfileProps,
  'hideLongFormFields' | 'mode' | 'setState' | 'state'
> & {
  /** The group that the user is joining; '' for none. */
  communityId: string
  /** Continues with the next step of the flow. */
  onComplete: () => Promise<unknown>
}

/** Edits the user's photo, names and description within a step of a flow. The flow has the buttons. */
export function EditUserProfile({communityId, onComplete, ...formProps}: EditUserProfileProps) {
  const communityProfile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[communityId],
  )
  return (
    <PureEditUserProfile
      {...formProps}
      communityProfile={communityProfile}
      initialFirstName={useSelector(selectActiveUserFirstName)}
      initialLastName={useSelector(selectActiveUserLastName)}
      onSuccess={onComplete}
      userBio={useSelector(selectActiveUserAboutMe)}
      userFullName={useSelector(selectUserSettings).fullName}
      userGoals={useSelector(selectActiveUserInterests)}
      userId={useSelector(selectActiveUserId)}
      userProfilePhotoUri={useSelector(selectActiveUserProfilePhotoUri)}
    />
  )
}
