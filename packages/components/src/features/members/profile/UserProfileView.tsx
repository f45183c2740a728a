import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {
  selectUserProfileLoaded,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PureUserProfileView, type UserProfileViewProps} from './PureUserProfileView'
import {useProfileData} from './useProfileData'

/** A user's profile in the context of one group, with the actions available to the signed-in user. */
export function UserProfileView({
  contextCommunityId = '',
  memberId,
  ...viewProps
}: UserProfileViewProps) {
  const data = useProfileData(contextCommunityId, memberId)
  const isDeleted = useSelector(
    (state: UserProfilesRootState) => selectUserProfileLoaded(state)[memberId] === false,
  )
  if (isDeleted && !data.userProfile) {
    return (
      <View style={styles.deleted}>
        <DeletedNote />
      </View>
    )
  }
  return (
    // Shows the roles and badges of this group, wherever the profile was opened.
    <CommunityContextProvider communityId={contextCommunityId}>
      <PureUserProfileView
        {...viewProps}
        contextCommunityId={contextCommunityId}
        data={data}
        memberId={memberId}
      />
    </CommunityContextProvider>
  )
}

// Leaves room for the back button, which lies over the photos.
const styles = StyleSheet.create({deleted: {paddingTop: 2 * StyleConstants.MOBILE_HEADER_HEIGHT}})
