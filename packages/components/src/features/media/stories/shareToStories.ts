/** Local file paths; '' for none. */
type StoriesContent = {
  appId: string
  backgroundImage: string
  backgroundVideo: string
  stickerImage: string
}

/** Instagram Stories can only be shared to from iOS and Android. */
export const shareToStories = async (_content: StoriesContent): Promise<void> => {
  throw new Error('notAvailable')
}
