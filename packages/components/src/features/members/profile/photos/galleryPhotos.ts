import type {ProfilePhoto} from '@/model/auth/profiles/userProfileRecord'

/** The addresses of those photos that a person has put in order. */
export const findGalleryUrls = (photos: Record<string, ProfilePhoto> = {}) =>
  Object.values(photos)
    .flatMap(({order, profilePictureHighRes}) =>
      order && profilePictureHighRes?.url ? {order, url: profilePictureHighRes.url} : [],
    )
    .sort((one, other) => one.order - other.order)
    .map(({url}) => url)
