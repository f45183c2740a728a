import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  type ProfilePhotoCommands,
  UserSettingsFirebase,
} from '@/model/auth/settings/UserSettingsFirebase'
import {
  selectActiveUserProfilePhotos,
  selectActiveUserProfilePhotoUri,
} from '@/model/auth/settings/userSettingsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {addPhoto, findPhoto, makePrimary, photoPlaces} from './photoCommands'

const MoveIcon: ButtonIcon = props => <MaterialIcon name="image-move" {...props} />

/** Grid with up to six photos. Each change is saved at once, and shown when the updated record arrives. */
export function EditableProfilePhotos() {
  const photos = useSelector(selectActiveUserProfilePhotos)
  const mainPhotoUrl = useSelector(selectActiveUserProfilePhotoUri)
  const userId = useSelector(selectActiveUserId)
  const showSnackbar = useShowSnackbar()
  const snackbars = useSnackbarDispatch()
  const {t} = useTranslation()

  const send = (commands: ProfilePhotoCommands, settings = {}) => {
    snackbars({type: 'clear'})
    UserSettingsFirebase.UpdateUserSettings(userId, settings, commands).catch(() =>
      showSnackbar({text: t('userProfile:updateFailed'), variant: 'danger'}),
    )
  }

  // Without a main photo, the other photos are still public, so the user must be able to edit them.
  const hasPhotos = mainPhotoUrl !== '' || Object.keys(photos).length > 0
  const places = hasPhotos ? photoPlaces : ([1] as const)
  return (
    <View style={styles.grid}>
      {places.map(place => {
        const [photoId, photo] = findPhoto(photos, place) ?? []
        // Old accounts have a single photo without an id.
        const uri = photo?.url ?? (place === 1 ? mainPhotoUrl : '')
        const remove = () =>
          photoId && photo ? send({delete: {[photoId]: photo}}) : send({}, {avatar: null})
        return (
          <EditableImage
            accessibilityLabel={t(uri ? 'userProfile:photoPlace' : 'userProfile:emptyPhotoPlace', {
              place,
              total: places.length,
            })}
            aspectRatio={1}
            cropShape="square"
            iconSize={25}
            imageUri={uri}
            isErrorInSnackbar
            key={place}
            onRemove={uri ? remove : undefined}
            onUploadComplete={(_, result) => {
              if (!result.success) return
              const {downloadUrl: url, mediaId: id} = result
              send(addPhoto(photos, {id, place, url}, mainPhotoUrl))
            }}
            photoOptions={
              photoId && place > 1
                ? [
                    {
                      Icon: MoveIcon,
                      key: 'primary',
                      label: t('userProfile:makePrimary'),
                      onPress: () => send(makePrimary(photos, photoId)),
                    },
                  ]
                : undefined
            }
            storagePath="avatars"
            testID={`my-profile-photo-${place}`}
            width={places.length > 1 ? '30%' : '100%'}
          />
        )
      })}
    </View>
  )
}

const styles = StyleSheet.create({
  grid: {flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 16},
})
