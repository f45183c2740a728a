import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {CommunityTab} from './CommunityTab'

const tab = (isSelected: boolean) =>
  function CommunityTabStory() {
    return (
      <CommunityTab
        bucket="joined"
        communityId="c1"
        communityProfile={{communityName: 'North Side Walkers'}}
        isSelected={isSelected}
        onPress={() => undefined}
        showBadge={false}
      />
    )
  }

export const CommunityTabStories: StoryGroup = {
  stories: {selected: tab(true), unselected: tab(false)},
  title: 'Sidebar',
}
