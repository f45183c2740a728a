import {randomUuid} from '@/model/device/randomUuid'

/** Creates the id for a new photo or video, and chooses its storage provider. */
export const AllocateUploadMediaId = async () => ({
  mediaId: randomUuid(),
  storageProvider: 'firebase',
})
