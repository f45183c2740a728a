import type {ComponentType} from 'react'
import type {Decorator, StoryGroup} from '../../../ui/gallery/storyGroup'
import {ZorviDialogStories} from '../../../ui/overlays/ZorviDialog.stories'
import {InAppTutorialStories} from '../../../ui/tips/InAppTutorial.stories'
import {EmailVerificationStories} from '../../auth/emailVerification/EmailVerification.stories'
import {addAllDecorators} from '../../gallery/addAllDecorators'
import {JoinNowButtonStories} from '../../groups/join/JoinNowButton.stories'
import {CommunityTabStories} from '../drawer/CommunityTab.stories'
import {PieceFrame} from './PieceFrame'

/** Every file of stories, in the order of the gallery. */
export const stories: readonly StoryGroup[] = [
  EmailVerificationStories,
  CommunityTabStories,
  JoinNowButtonStories,
  InAppTutorialStories,
  ZorviDialogStories,
]

const decorated = (Story: ComponentType, decorators: readonly Decorator[] = []) =>
  function DecoratedStory() {
    return decorators.reduce((inner, Around) => <Around>{inner}</Around>, <Story />)
  }

/** The stories by title and name, each with all that stands around it. */
export const loadStories = () => {
  const titles = new Map<string, Record<string, ComponentType>>()
  for (const file of stories) {
    const framed = {...file, decorators: [...(file.decorators ?? []), PieceFrame]}
    const {decorators, stories: drawn, title} = addAllDecorators(framed)
    // Several files may add to one title.
    const known = titles.get(title) ?? {}
    titles.set(title, known)
    for (const [name, Story] of Object.entries(drawn)) known[name] = decorated(Story, decorators)
  }
  return titles
}
