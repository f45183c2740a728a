import {randomUuid} from '@/model/device/randomUuid'

/** Under which id a new medium is stored, and where. */
export const AllocateUploadMediaId = async () => ({
  mediaId: randomUuid(),
  storageProvider: 'firebase',
})
