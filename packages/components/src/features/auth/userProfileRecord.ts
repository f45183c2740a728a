export type ProfilePicture = {url?: string}

export type ProfilePhoto = {
  order?: number
  profilePictureHighRes?: ProfilePicture
  profilePictureLowRes?: ProfilePicture
  profilePictureMediumRes?: ProfilePicture
}

/** What other members see of a person. */
export type UserProfileRecord = {
  bio?: string
  communities?: Record<string, boolean>
  firstName?: string
  fullName?: string
  goals?: string
  id?: string
  lastName?: string
  profilePhotos?: Record<string, ProfilePhoto>
  profilePictureHighRes?: ProfilePicture
  profilePictureLowRes?: ProfilePicture
  profilePictureMediumRes?: ProfilePicture
  profilePictureUrl?: string
}
