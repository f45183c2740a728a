import type {FieldWith} from '../settings/personFields'

type ProfilePicture = {url?: string}

export type ProfilePictures = {
  profilePictureHighRes?: ProfilePicture
  profilePictureLowRes?: ProfilePicture
  profilePictureMediumRes?: ProfilePicture
}

/** The photo of order 1 is the main one. */
export type ProfilePhoto = ProfilePictures & {order?: number}

/** What other members see of a person. */
export type UserProfileRecord = Partial<
  Record<FieldWith<{reader: 'everybody'; writer: 'person'}>, string>
> &
  ProfilePictures & {
    /** The groups that the person shows. */
    groups?: Record<string, boolean>
    id?: string
    profilePhotos?: Record<string, ProfilePhoto>
    profilePictureUrl?: string
  }
