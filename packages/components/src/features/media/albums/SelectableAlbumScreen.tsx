import {useRoute} from '@react-navigation/native'
import {use, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {isUploading} from '@/model/media/mediaRecords'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewPalette} from '@/ui/look/palette'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {AlbumGrid} from './AlbumGrid'
import {AlbumHeader} from './AlbumHeader'
import {GetAlbumName} from './GetAlbumName'
import {MissingAlbum} from './MissingAlbum'
import {PhotoThumbnailMode} from './PhotoThumbnailMode'
import {useAlbum} from './useAlbum'
import {useAlbumPhotos} from './useAlbumPhotos'

/** Lets the user select photos in an album, to remove them or add them to another album. */
export function SelectableAlbumScreen() {
  const {albumId, mode, targetAlbumId} = useRoute<RouteOf<'SelectableAlbumScreen'>>().params
  const album = useAlbum(albumId)
  if (album.albumId !== albumId) return <MissingAlbum albumId={albumId} />
  return (
    <SelectableAlbumGrid
      albumId={albumId}
      mode={mode === 'add' ? PhotoThumbnailMode.ADD : PhotoThumbnailMode.REMOVE}
      targetAlbumId={targetAlbumId}
    />
  )
}

const SelectableAlbumUiState = {CONFIRM_DELETION_DIALOG: 2, CONFIRM_PRESSED: 1, IDLE: 0} as const
type SelectableAlbumUiState = (typeof SelectableAlbumUiState)[keyof typeof SelectableAlbumUiState]
const {CONFIRM_DELETION_DIALOG, CONFIRM_PRESSED, IDLE} = SelectableAlbumUiState

const noPhotos: ReadonlySet<string> = new Set()

type SelectableAlbumGridProps = {
  albumId: string
  mode: typeof PhotoThumbnailMode.ADD | typeof PhotoThumbnailMode.REMOVE
  /** The album to which the photos are added. */
  targetAlbumId?: string
}

function SelectableAlbumGrid({albumId, mode, targetAlbumId = ''}: SelectableAlbumGridProps) {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const album = useAlbum(albumId)
  // The back end refuses to add photos that are still uploading, and publishes them even if they were removed.
  const photos = useAlbumPhotos({albumId}).filter(photo => !isUploading(photo))
  const [alertText, setAlertText] = useState<readonly string[] | null>(null)
  const [selectedIds, setSelectedIds] = useState(noPhotos)
  const [uiState, setUiState] = useState<SelectableAlbumUiState>(IDLE)
  const isRemoval = mode === PhotoThumbnailMode.REMOVE
  // Somebody else may have deleted one of them. The back end would then refuse to add the others, too.
  const photoIds = [...selectedIds].filter(photoId => album.photos?.[photoId] !== undefined)
  const count = photoIds.length

  const select = (photoId: string) => setSelectedIds(ids => new Set(ids).add(photoId))
  const deselect = (photoId: string) =>
    setSelectedIds(ids => new Set([...ids].filter(id => id !== photoId)))

  /** Closes the screen after a successful write. On an error, keeps the selection and shows the reason. */
  const saveAndClose = async (
    write: Promise<void>,
    onSuccess: () => void,
    logMessage: string,
    errorTitle: string,
  ) => {
    setUiState(CONFIRM_PRESSED)
    setAlertText(null)
    try {
      await write
      onSuccess()
      setUiState(IDLE)
      closeScreen()
    } catch (error) {
      logger.logError(error, logMessage)
      setUiState(IDLE)
      setAlertText([errorTitle, t(refusalKey(error) ?? 'shared:contactToSupport')])
    }
  }

  const add = () =>
    saveAndClose(
      dispatch(PhotosFirebase.addPhotosToAlbum(communityId, targetAlbumId, photoIds)),
      () =>
        logger.logEvent(AnalyticsEvent.ALBUM_ADD_COMPLETE, {
          albumId,
          context: 'addFromAllPhotos',
          numPhotos: count,
        }),
      'error adding photos to album',
      t('groupSettings:addPhotosFailed'),
    )
  const remove = () =>
    saveAndClose(
      dispatch(PhotosFirebase.removePhotosFromAlbum(communityId, albumId, photoIds)),
      () => logger.logEvent(AnalyticsEvent.ALBUM_REMOVE_PHOTOS_SUBMIT, {albumId, numPhotos: count}),
      'error removing photos from album',
      t('groupSettings:removePhotosFailed'),
    )

  return (
    <View style={styles.screen}>
      <LeaveGuard
        hasUnsavedChanges={alertText !== null && count > 0}
        isSaving={uiState === CONFIRM_PRESSED}
      />
      <AlbumHeader
        name={GetAlbumName(album)}
        note={t(isRemoval ? 'groupSettings:removePhotosCount' : 'groupSettings:addPhotosCount', {
          count,
        })}
        right={
          <View style={styles.confirm}>
            {uiState === CONFIRM_PRESSED ? (
              <Spinner color={NewPalette.white} size="small" />
            ) : (
              <ConfirmButton
                onPress={() => (isRemoval ? setUiState(CONFIRM_DELETION_DIALOG) : add())}
                visible={count > 0 && (isAdmin || !isRemoval)}
              />
            )}
          </View>
        }
      />
      <AlbumGrid
        album={album}
        mode={mode}
        onPhotoDeselected={deselect}
        onPhotoSelected={select}
        photos={photos}
        selectedIds={selectedIds}
      />
      <ZorviDialog
        actions={[
          {label: t('shared:cancel')},
          {color: NewPalette.error.base, label: t('shared:delete'), onPress: remove},
        ]}
        body={t('groupSettings:deleteEverywhereBody')}
        onDismiss={() => setUiState(state => (state === CONFIRM_DELETION_DIALOG ? IDLE : state))}
        title={t('groupSettings:deleteEverywhere')}
        visible={uiState === CONFIRM_DELETION_DIALOG}
      />
      <ZorviAlert text={alertText} />
    </View>
  )
}

const styles = StyleSheet.create({
  confirm: {alignItems: 'flex-end', minWidth: 44},
  screen: {backgroundColor: NewPalette.black, flex: 1},
})
