import {Platform, StyleSheet, View} from 'react-native'
import {GetBestUserProfilePhotoUrl} from '@/model/auth/profiles/userProfilePhotos'
import type {UserProfileRecord} from '@/model/auth/profiles/userProfileRecord'
import {NewPalette} from '@/ui/look/palette'
import {Avatar} from '@/ui/people/Avatar'
import {findGalleryUrls} from './galleryPhotos'
import {UserProfilePhotoGallery} from './UserProfilePhotoGallery'

/** A user's photos at full width, or an avatar placeholder. */
export function UserProfilePhotos({userProfile}: {userProfile: UserProfileRecord | null}) {
  const photos = userProfile?.profilePhotos
  if (photos && findGalleryUrls(photos).length > 0) {
    return <UserProfilePhotoGallery profilePhotos={photos} />
  }
  const url = GetBestUserProfilePhotoUrl(userProfile, 500)
  if (url) {
    return (
      <UserProfilePhotoGallery profilePhotos={{only: {order: 1, profilePictureHighRes: {url}}}} />
    )
  }
  return (
    <View style={styles.square}>
      <Avatar fetchUserProfile={false} size={250} userId={userProfile?.id} />
    </View>
  )
}

const styles = StyleSheet.create({
  square: {
    alignItems: 'center',
    aspectRatio: 1,
    backgroundColor: NewPalette.grey[100],
    justifyContent: 'center',
    opacity: Platform.OS === 'web' ? 1 : 0.5,
    width: '100%',
  },
})
