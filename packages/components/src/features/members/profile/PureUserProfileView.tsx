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
import {findProfileOffers, Relation} from './profileRules'
import {ProfileStaffSection} from './ProfileStaffSection'
import {ProspectiveMemberButtons} from './ProspectiveMemberButtons'
import type {ProfileData} from './useProfileData'
import {UserMetrics} from './UserMetrics'

export type ProfileHost = {
  contextCommunityId?: string
  disableChat?: boolean
  /** False: nothing acts or leads anywhere. */
  interactive?: boolean
  memberId: string
  /** Closes the window or screen around the profile. */
  onClose: () => void
  /** Without it there is no way to a chat. */
  onNavigateToDirectChat?: (threadId: string) => void
  /** Without it the person's groups are left out. */
  onNavigateToGroupPage?: (communityId: string) => void
  /** True: nothing is edited or decided. */
  readOnly?: boolean
}

type PureUserProfileViewProps = ProfileHost & {contextCommunityId: string; data: ProfileData}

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
  const offers = findProfileOffers({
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
          offers={offers}
          onNavigateToDirectChat={onNavigateToDirectChat}
        />
        {data.isKnown ? (
          <>
            <RolesWrappingList context="userProfile" data={data.roles} />
            <UserMetrics
              adminPermission={offers.showAdminActions}
              communityId={communityId}
              member={member}
            />
            {offers.showJoinRequest && (
              <ProspectiveMemberButtons
                communityId={communityId}
                memberId={memberId}
                onConfirm={onClose}
              />
            )}
            {offers.showPlanRequest && (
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
              canStartAsking={data.isLeader && isSelf && interactive && !readOnly}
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
