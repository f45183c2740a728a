import type {FieldWith} from '../settings/userFields'

type ProfilePicture = {url?: string}

export type ProfilePictures = {
  profilePictureHighRes?: ProfilePicture
  profilePictureLowRes?: ProfilePicture
  profilePictureMediumRes?: ProfilePicture
}

/** The photo of order 1 is the main one. */
export type ProfilePhoto = ProfilePictures & {order?: number}

/** A user's public profile. */
export type UserProfileRecord = Partial<
  Record<FieldWith<{reader: 'everyone'; writer: 'user'}>, string>
> &
  ProfilePictures & {
    /** Groups that the user shows on their profile. */
    groups?: Record<string, boolean>
    id?: string
    profilePhotos?: Record<string, ProfilePhoto>
    profilePictureUrl?: string
  }
