import type {ProfilePhoto} from '@/model/auth/profiles/userProfileRecord'

/** The URLs of the photos that have a position, in order. */
export const findGalleryUrls = (photos: Record<string, ProfilePhoto> = {}) =>
  Object.values(photos)
    .flatMap(({order, profilePictureHighRes}) =>
      order && profilePictureHighRes?.url ? {order, url: profilePictureHighRes.url} : [],
    )
    .sort((a, b) => a.order - b.order)
    .map(({url}) => url)
