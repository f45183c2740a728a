/*
 * Gallery stories for the profile view, fed with fixed data instead of the store's profile data.
 * Each story lays a few fields over the newUser record, and a decorator supplies a query client
 * that already holds the viewer's permissions for the group.
 */
import {QueryClientProvider} from '@tanstack/react-query'
import {type ReactNode, useState} from 'react'
import {TESTDATA_COMMUNITY_PROFILES, TESTDATA_USER_PROFILES} from '@/features/gallery/TestData'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {type CommunityState, CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {Scrolling} from '@/ui/gallery/Scrolling'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {listShownGroups, Relation} from './profileRules'
import {PureUserProfileView} from './PureUserProfileView'
import type {ProfileData} from './useProfileData'

const noop = () => undefined

/** Grants `checkInsRead`, so that the stories include the attendance metrics. */
function WithCheckInPermission({children}: {children: ReactNode}) {
  // The initializer runs once per mount, so the client and its seeded data survive re-renders.
  const [client] = useState(() => {
    const queries = createQueryClient()
    const state: CommunityState = {rolePermissions: {checkInsRead: true}}
    // The id must match the contextCommunityId that the stories pass below. Under another key, the
    // permission wouldn't be found for the displayed group.
    queries.setQueryData(CommunityStateQueryKey('c1'), state)
    return queries
  })
  return <QueryClientProvider client={client}>{children}</QueryClientProvider>
}

/**
 * The baseline for the stories: loaded and not blocked, but with no roles, groups or metrics. On
 * its own it gives the zero state.
 */
const newUser: ProfileData = {
  activeCommunityMember: {},
  blocked: false,
  isChatRefused: false,
  isLoaded: true,
  isContextActive: true,
  isLeader: false,
  member: {},
  relation: Relation.MEMBER,
  requestedPlanId: '',
  roles: [],
  shownGroups: [],
  userProfile: {fullName: 'Brand New User'},
}

/**
 * Returns a component rather than an element, so the gallery decides when to render it. The merge
 * is shallow: a story that passes member replaces the whole member object, not single fields in
 * it.
 */
const profile =
  (data: Partial<ProfileData> = {}, memberId = 'u0') =>
  () => (
    <PureUserProfileView
      contextCommunityId="c1"
      data={{...newUser, ...data}}
      memberId={memberId}
      onClose={noop}
      onNavigateToDirectChat={noop}
      onNavigateToGroupPage={noop}
    />
  )

/**
 * Falls back to an empty profile if the test data has no u1, which keeps the stories loadable.
 */
const {u1 = {}} = TESTDATA_USER_PROFILES

export const UserProfileViewStories: StoryGroup = {
  decorators: [Scrolling, WithCheckInPermission],
  stories: {
    'completely filled out': profile(
      {
        member: {metrics: {allTimeEventAttendanceCount: 134, currentMonthEventAttendanceCount: 12}},
        shownGroups: listShownGroups(u1, TESTDATA_COMMUNITY_PROFILES),
        userProfile: u1,
      },
      'u1',
    ),
    'zero state': profile(),
    self: profile({relation: Relation.SELF}),
    'custom titles': profile({
      member: {
        ambassadorStatus: 'active',
        isLead: true,
        memberSinceMonth: 'Jul',
        memberSinceYear: 1983,
        title: 'Custom Title',
      },
    }),
  },
  title: 'UserProfiles/View',
}
