import type {ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {EditableImage, type EditableImageProps} from '@/features/media/editableImage/EditableImage'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {
  selectActiveUserMainProfilePhotoId,
  selectActiveUserProfilePhotos,
} from '@/model/auth/settings/userSettingsSelectors'
import type {UploadResult} from '@/model/media/upload/uploadRecords'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

type ProfilePhotoSlotProps = Pick<EditableImageProps, 'onUploadStart'> & {
  iconSize?: number
  photoUri: string
  userId: string
  width: ViewStyle['width']
}

/** The user's main photo. Uploading or removing a photo saves at once. */
export function ProfilePhotoSlot({
  iconSize,
  onUploadStart,
  photoUri,
  userId,
  width,
}: ProfilePhotoSlotProps) {
  const {t} = useTranslation()
  const showSnackbar = useShowSnackbar()
  const photoId = useSelector(selectActiveUserMainProfilePhotoId)
  const photo = useSelector(selectActiveUserProfilePhotos)[photoId]

  const removePhoto = async () => {
    try {
      if (photo) {
        await UserSettingsFirebase.UpdateUserSettings(userId, {}, {delete: {[photoId]: photo}})
      } else await UserSettingsFirebase.UpdateUserSettings(userId, {avatar: null})
    } catch {
      showSnackbar({text: t('userProfile:updateFailed'), variant: 'danger'})
    }
  }
  const savePhoto = (_picture: unknown, result: UploadResult) => {
    if (!result.success) return
    const add = {[result.mediaId]: {order: 1, url: result.downloadUrl}}
    // The slot shows the previous photo until the updated record arrives.
    UserSettingsFirebase.UpdateUserSettings(userId, {}, {add}).catch(() =>
      showSnackbar({text: t('userProfile:updateFailed'), variant: 'danger'}),
    )
  }

  return (
    <EditableImage
      aspectRatio={1}
      callToAction={t(photoUri ? 'userProfile:editProfilePhoto' : 'userProfile:addProfilePhoto')}
      callToActionVisible
      cropShape="circle"
      iconSize={iconSize}
      imageUri={photoUri}
      isErrorInSnackbar
      onRemove={() => void removePhoto()}
      onUploadComplete={savePhoto}
      onUploadStart={onUploadStart}
      storagePath="avatars"
      width={width}
    />
  )
}
