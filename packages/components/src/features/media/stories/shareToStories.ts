/** Paths of files on the device; either may be empty. */
type StoriesContent = {
  appId: string
  backgroundImage: string
  backgroundVideo: string
  stickerImage: string
}

/** Stories are made on phones only. */
export const shareToStories = async (_content: StoriesContent): Promise<void> => {
  throw new Error('notAvailable')
}
