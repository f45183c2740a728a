import {SkeletonCircle} from '@/ui/skeletons/skeletons'
import {PureAvatar, type PureAvatarProps} from './PureAvatar'
import {useUserPhotoUrl, useUserProfileListener} from './useUserProfile'

export type AvatarProps = PureAvatarProps & {
  /** False if another component already loads the profile. */
  fetchUserProfile?: boolean
  userId?: string
}

/**
 * A user's round photo. `photoUrl` takes precedence over the profile's photo; an empty string means that
 * there is none.
 */
export function Avatar({
  fetchUserProfile = true,
  photoUrl,
  size = 30,
  userId = '',
  ...look
}: AvatarProps) {
  useUserProfileListener(userId, fetchUserProfile)
  const shownUrl = useUserPhotoUrl(userId, size, photoUrl)
  return shownUrl === null ? (
    <SkeletonCircle size={size} />
  ) : (
    <PureAvatar {...look} photoUrl={shownUrl} size={size} />
  )
}
