import {CommunityContextProvider} from '../../groups/CommunityContext'
import {type ProfileHost, PureUserProfileView} from './PureUserProfileView'
import {useProfileData} from './useProfileData'

/** A person as one sees them in a group, with what one may do about them there. */
export function UserProfileView({contextCommunityId = '', memberId, ...host}: ProfileHost) {
  const data = useProfileData(contextCommunityId, memberId)
  return (
    // Roles and badges are those of this group, wherever the profile was opened.
    <CommunityContextProvider communityId={contextCommunityId}>
      <PureUserProfileView
        {...host}
        contextCommunityId={contextCommunityId}
        data={data}
        memberId={memberId}
      />
    </CommunityContextProvider>
  )
}
