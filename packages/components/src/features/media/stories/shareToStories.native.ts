import {requireNativeModule} from 'expo'

type StoriesContent = {
  appId: string
  backgroundImage: string
  backgroundVideo: string
  stickerImage: string
}

/** Opens the composer of Instagram's stories; fails where the phone hasn't got it. */
export const shareToStories = async (content: StoriesContent): Promise<void> => {
  const stories: {share: (content: StoriesContent) => Promise<void>} =
    requireNativeModule('ZorviInstagramStories')
  await stories.share(content)
}
