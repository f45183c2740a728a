import {UserSettingsChanged} from '@/model/auth/settings/userSettingsActions'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Variants} from '@/ui/gallery/Variants'
import {JoinNowButton} from './JoinNowButton'
import type {JoinInputs} from './useJoinSituation'

const {INTERESTED, MEMBER, NONE} = GroupMembership
const communityProfile = {communityId: 'c1'}
const paidGroup = {
  ...communityProfile,
  membershipAcceptedProductIds: {monthly: true},
  membershipPlans: {monthly: {name: 'Monthly'}},
  membershipType: 'required',
}
/** A group with a pending request to join. */
const requestedGroup = {communityId: 'c2'}

const variants: Record<string, Partial<JoinInputs>> = {
  default: {},
  'group full; not invited': {communityProfile: {...communityProfile, isGroupFull: true}},
  interested: {communityProfile: requestedGroup, membership: INTERESTED},
  member: {membership: MEMBER},
  'paid group; is member': {communityProfile: paidGroup, membership: MEMBER},
  'paid group; not member': {communityProfile: paidGroup},
}

export const JoinNowButtonStories: StoryGroup = {
  initialActions: [UserSettingsChanged({prospectiveCommunities: {c2: {}}})],
  stories: {
    all: () => (
      <Variants
        render={inputs => (
          <JoinNowButton communityProfile={communityProfile} membership={NONE} {...inputs} />
        )}
        variants={variants}
      />
    ),
  },
  title: 'JoinNowButton',
}
