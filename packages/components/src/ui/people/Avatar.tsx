import {SkeletonCircle} from '@/ui/skeletons/skeletons'
import {PureAvatar, type PureAvatarProps} from './PureAvatar'
import {useUserPhotoUrl, useUserProfileListener} from './useUserProfile'

export type AvatarProps = PureAvatarProps & {
  /** Off for those whose profile another part of the screen keeps up to date. */
  fetchUserProfile?: boolean
  userId?: string
}

/** A person's round photo; a given `photoUrl` wins over their own. An empty one says that there is none. */
export function Avatar({
  fetchUserProfile = true,
  photoUrl,
  size = 30,
  userId = '',
  ...look
}: AvatarProps) {
  useUserProfileListener(userId, fetchUserProfile)
  const userPhotoUrl = useUserPhotoUrl(userId, size)
  const shownUrl = photoUrl || (userPhotoUrl ?? photoUrl ?? null)
  return shownUrl === null ? (
    <SkeletonCircle size={size} />
  ) : (
    <PureAvatar {...look} photoUrl={shownUrl} size={size} />
  )
}
