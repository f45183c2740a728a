import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Variants} from '@/ui/gallery/Variants'
import {MemberListItemCompact, type MemberListItemCompactProps} from './MemberListItemCompact'

const variants: Record<string, Partial<MemberListItemCompactProps>> = {default: {}}

export const MemberListItemCompactStories: StoryGroup = {
  stories: {
    all: () => (
      <Variants
        render={props => <MemberListItemCompact userId="u1" {...props} />}
        variants={variants}
      />
    ),
  },
  title: 'MemberListItemCompact',
}
