import {Scrolling} from '@/ui/gallery/Scrolling'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {MembershipTierPlaceholder} from './MembershipTierPlaceholder'

export const MembershipTierPlaceholderStories: StoryGroup = {
  decorators: [Scrolling],
  stories: {'New Membership Tier': () => <MembershipTierPlaceholder />},
  title: 'Membership Membership Tiers',
}
