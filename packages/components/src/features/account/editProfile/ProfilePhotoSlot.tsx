import type {ViewStyle} from 'react-native'
import {useTranslation} from '../../../translations/useTranslation'
import {UserSettingsFirebase} from '../../../model/auth/UserSettingsFirebase'
import {EditableImage, type EditableImageProps} from '../../media/editableImage/EditableImage'
import type {UploadResult} from '../../../model/media/upload/uploadRecords'

type ProfilePhotoSlotProps = Pick<EditableImageProps, 'onUploadStart'> & {
  iconSize?: number
  photoUri: string
  userId: string
  width: ViewStyle['width']
}

/** The person's main photo. A new one is saved as soon as it is uploaded. */
export function ProfilePhotoSlot({
  iconSize,
  onUploadStart,
  photoUri,
  userId,
  width,
}: ProfilePhotoSlotProps) {
  const {t} = useTranslation()

  const savePhoto = (_picture: unknown, result: UploadResult) => {
    if (!result.success) return
    const add = {[result.mediaId]: {order: 1, url: result.downloadUrl}}
    // The slot goes on showing the earlier photo until the record brings the new one.
    UserSettingsFirebase.UpdateUserSettings(userId, {}, {add}).catch(() => undefined)
  }

  return (
    <EditableImage
      aspectRatio={1}
      callToAction={t(photoUri ? 'userProfile:editProfilePhoto' : 'userProfile:addProfilePhoto')}
      callToActionVisible
      cropShape="circle"
      iconSize={iconSize}
      imageUri={photoUri}
      onUploadComplete={savePhoto}
      onUploadStart={onUploadStart}
      storagePath="avatars"
      width={width}
    />
  )
}
