import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {
  selectUserProfileLoaded,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {type ProfileHost, PureUserProfileView} from './PureUserProfileView'
import {useProfileData} from './useProfileData'

/** A person as one sees them in a group, with what one may do about them there. */
export function UserProfileView({contextCommunityId = '', memberId, ...host}: ProfileHost) {
  const data = useProfileData(contextCommunityId, memberId)
  const isNobody = useSelector(
    (state: UserProfilesRootState) => selectUserProfileLoaded(state)[memberId] === false,
  )
  if (isNobody && !data.userProfile) {
    return (
      <View style={styles.nobody}>
        <DeletedNote />
      </View>
    )
  }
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

// Below the way back, which lies over the photos.
const styles = StyleSheet.create({nobody: {paddingTop: 2 * StyleConstants.MOBILE_HEADER_HEIGHT}})
