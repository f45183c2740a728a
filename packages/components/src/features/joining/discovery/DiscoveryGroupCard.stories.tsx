import {COMMUNITY_ID_FULL, TESTDATA_COMMUNITY_PROFILES} from '@/features/gallery/TestData'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Variants} from '@/ui/gallery/Variants'
import {DiscoveryGroupCard} from './DiscoveryGroupCard'

const profile = TESTDATA_COMMUNITY_PROFILES[COMMUNITY_ID_FULL]

const variants = {
  communityProfileLoading: null,
  fullyLoaded: profile,
  longGroupName: {
    ...profile,
    communityName: 'The Society of People Who Would Rather Walk Than Wait for Buses Etc.',
  },
  noImage: {...profile, heroImageUrl: ''},
}

export const DiscoveryGroupCardStories: StoryGroup = {
  stories: {
    all: () => (
      <Variants
        render={communityProfile => (
          <DiscoveryGroupCard communityId="abc" communityProfile={communityProfile} />
        )}
        variants={variants}
      />
    ),
  },
  title: 'GroupDiscovery/Card',
}
