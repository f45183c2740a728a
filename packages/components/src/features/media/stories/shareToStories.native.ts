import {requireNativeModule} from 'expo'

type StoriesContent = {
  appId: string
  backgroundImage: string
  backgroundVideo: string
  stickerImage: string
}

/** Opens the Instagram Stories composer. Rejects if Instagram isn't installed. */
export const shareToStories = async (content: StoriesContent): Promise<void> => {
  const stories: {share: (content: StoriesContent) => Promise<void>} =
    requireNativeModule('ZorviInstagramStories')
  await stories.share(content)
}
