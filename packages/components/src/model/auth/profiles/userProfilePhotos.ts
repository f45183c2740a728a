import type {ProfilePictures, UserProfileRecord} from './userProfileRecord'

type Rendition = keyof ProfilePictures

const mainPhoto = ({profilePhotos = {}}: UserProfileRecord) =>
  Object.values(profilePhotos).find(({order}) => order === 1)

/** The URL of the photo that fits the given size in points, or ''. */
export const GetBestUserProfilePhotoUrl = (
  profile: UserProfileRecord | null | undefined,
  size: number,
): string => {
  if (!profile) return ''
  const main = mainPhoto(profile)
  const find = (rendition: Rendition) => main?.[rendition]?.url || profile[rendition]?.url
  return (
    (size <= 50 && find('profilePictureLowRes')) ||
    (size <= 100 && find('profilePictureMediumRes')) ||
    find('profilePictureHighRes') ||
    profile.profilePictureUrl ||
    ''
  )
}

export const HasProfilePhoto = (profile: UserProfileRecord): boolean =>
  Boolean(profile.profilePictureUrl) ||
  [mainPhoto(profile), profile].some(
    pictures =>
      pictures?.profilePictureHighRes?.url ||
      pictures?.profilePictureMediumRes?.url ||
      pictures?.profilePictureLowRes?.url,
  )
