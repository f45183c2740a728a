import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {ProspectiveMemberPaymentPlanRequest} from '@/features/paidMembership/requests/ProspectiveMemberPaymentPlanRequest'
import {RolesWrappingList} from '@/features/roles/pills/RolesWrappingList'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonSections} from '@/ui/skeletons/SkeletonSections'
import {PrivateInfoResponses} from './answers/PrivateInfoResponses'
import {ProfileAnswers} from './answers/ProfileAnswers'
import {ProfileIcebreakers} from './answers/ProfileIcebreakers'
import {ProfileHeader} from './header/ProfileHeader'
import {UserProfilePhotos} from './photos/UserProfilePhotos'
import {ProfileGroups} from './ProfileGroups'
import {getProfileVisibility, Relation} from './profileRules'
import {ProfileStaffSection} from './ProfileStaffSection'
import {ProspectiveMemberButtons} from './ProspectiveMemberButtons'
import type {ProfileData} from './useProfileData'
import {UserMetrics} from './UserMetrics'

export type UserProfileViewProps = {
  contextCommunityId?: string
  disableChat?: boolean
  /** False hides all actions and links. */
  interactive?: boolean
  memberId: string
  /** Closes the modal or screen around the profile. */
  onClose: () => void
  /** Without it, the chat button is hidden. */
  onNavigateToDirectChat?: (threadId: string) => void
  /** Without it, the user's groups are hidden. */
  onNavigateToGroupPage?: (communityId: string) => void
  /** True hides editing and decisions about requests. */
  readOnly?: boolean
}

type PureUserProfileViewProps = UserProfileViewProps & {
  contextCommunityId: string
  data: ProfileData
}

export function PureUserProfileView({
  contextCommunityId: communityId,
  data,
  disableChat = false,
  interactive = true,
  memberId,
  onClose,
  onNavigateToDirectChat,
  onNavigateToGroupPage,
  readOnly = false,
}: PureUserProfileViewProps) {
  const {bottom} = useSafeAreaInsets()
  const {matchXs} = useContentDimensions()
  const {member, relation, userProfile} = data
  const isSelf = relation === Relation.SELF
  const visibility = getProfileVisibility({
    ...data,
    canNavigateToChat: onNavigateToDirectChat !== undefined,
    disableChat: disableChat || data.isChatRefused,
    interactive,
    readOnly,
  })
  return (
    <View>
      <View style={!matchXs && styles.rounded}>
        <UserProfilePhotos userProfile={userProfile} />
      </View>
      <View style={[styles.sections, {paddingBottom: bottom + StyleConstants.SPACING}]}>
        <ProfileHeader
          communityId={communityId}
          data={data}
          interactive={interactive}
          memberId={memberId}
          visibility={visibility}
          onNavigateToDirectChat={onNavigateToDirectChat}
        />
        {data.isLoaded ? (
          <>
            <RolesWrappingList context="userProfile" data={data.roles} />
            <UserMetrics
              adminPermission={visibility.showAdminActions}
              communityId={communityId}
              member={member}
            />
            {visibility.showJoinRequest && (
              <ProspectiveMemberButtons
                communityId={communityId}
                memberId={memberId}
                onConfirm={onClose}
              />
            )}
            {visibility.showPlanRequest && (
              <ProspectiveMemberPaymentPlanRequest
                communityId={communityId}
                memberId={memberId}
                onClose={onClose}
                requestedPlanId={data.requestedPlanId}
              />
            )}
            <ProfileAnswers
              canAnswer={isSelf && interactive}
              readOnly={readOnly}
              userProfile={userProfile}
            />
            <ProfileIcebreakers
              canCreateQuestions={visibility.showCreateQuestions}
              communityId={communityId}
              isSelf={isSelf}
              memberId={memberId}
            />
            {interactive && onNavigateToGroupPage && (
              <ProfileGroups
                groups={data.shownGroups}
                isSelf={isSelf}
                onNavigateToGroupPage={onNavigateToGroupPage}
              />
            )}
            <PrivateInfoResponses
              communityId={communityId}
              isInGroup={member !== null || relation === Relation.PROSPECT}
              isSelf={isSelf}
              userId={memberId}
            />
            <ProfileStaffSection memberId={memberId} />
          </>
        ) : (
          <SkeletonSections />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  rounded: {borderRadius: StyleConstants.ROUNDNESS, overflow: 'hidden'},
  sections: {gap: 1.5 * StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
