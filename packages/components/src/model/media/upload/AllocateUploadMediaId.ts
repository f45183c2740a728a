import {randomUuid} from '../../analytics/randomUuid'

/** Under which id a new medium is stored, and where. */
export const AllocateUploadMediaId = async () => ({
  mediaId: randomUuid(),
  storageProvider: 'firebase',
})
