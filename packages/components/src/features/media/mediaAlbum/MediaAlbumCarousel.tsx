import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {MediaAlbumEntry, MediaAlbumReference} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import type {MediaAlbumPermissions} from '@/model/media/mediaAlbum/useEventAlbumUserPermissions'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {SendState} from '@/model/store/sendState'
import {selectPendingUploadState} from '@/model/store/uiSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {GeneratedAssetShareSheet} from '../stories/GeneratedAssetShareSheet'
import {useMediaAlbumEntryStoriesShare} from '../stories/useMediaAlbumEntryStoriesShare'
import {PhotoViewer} from '../viewer/PhotoViewer'
import {useRemoveMediaAlbumEntryMutation} from './mediaAlbumMutations'

type MediaAlbumCarouselProps = MediaAlbumReference & {
  context: 'MediaAlbumViewer'
  currentIndex?: number
  /** In display order. */
  entries: readonly MediaAlbumEntry[]
  onDismiss: () => void
  permissions: MediaAlbumPermissions
  visible: boolean
}

/** Keeps the snackbar above the controls, so that they stay usable. */
const snackbarOffset = 100

/** An album's photos and videos in the full-screen viewer, with deletion. */
export function MediaAlbumCarousel({
  albumId,
  albumName,
  context,
  currentIndex = 0,
  entityId,
  entries,
  onDismiss,
  permissions,
  visible,
}: MediaAlbumCarouselProps) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const uploadStates = useSelector(selectPendingUploadState)
  const userId = useSelector(selectActiveUserId)
  const [isShareSheetOpen, openShareSheet, closeShareSheet] = useZorviDialogState()
  const {mutateAsync: removeEntry} = useRemoveMediaAlbumEntryMutation()

  const canDelete = ({ownerId, photoId}: MediaRecord) => {
    const isStored = !!photoId && (uploadStates[photoId] ?? SendState.SUCCESS) === SendState.SUCCESS
    const isOwn = permissions.deleteOwn && ownerId === userId
    return isStored && (permissions.deleteAny || isOwn)
  }
  const deleteMedia = async ({photoId: mediaId = '', video}: MediaRecord) => {
    const properties = {albumId, context, mediaId}
    logger.logEvent(AnalyticsEvent.MediaAlbum_Delete_Started, properties)
    try {
      await removeEntry({albumId, mediaIds: [mediaId], type: 'mediaAlbumEntries'})
      logger.logEvent(AnalyticsEvent.MediaAlbum_Delete_Success, properties)
      showSnackbar({
        offset: snackbarOffset,
        text: t(`shared:contentDeleted.${video ? 'video' : 'photo'}`),
      })
    } catch {
      logger.logEvent(AnalyticsEvent.MediaAlbum_Delete_Failed, properties)
      showSnackbar({
        header: t('shared:error'),
        offset: snackbarOffset,
        text: t('shared:genericError'),
        variant: 'danger',
      })
    }
  }

  const {handleStoriesShare, shareSheetProps, storieShareEnabled} = useMediaAlbumEntryStoriesShare({
    albumId,
    entityId,
    logContext: context,
    onFetchStart: () => {
      onDismiss()
      openShareSheet()
    },
  })

  return (
    <>
      <PhotoViewer
        deleteEnabled={canDelete}
        onDelete={deleteMedia}
        onDismiss={onDismiss}
        onStoriesShare={handleStoriesShare}
        state={{
          albumId,
          albumName,
          context,
          index: currentIndex,
          photos: entries.map(({media}) => media),
        }}
        storiesShareEnabled={storieShareEnabled}
        visible={visible}
      />
      <GeneratedAssetShareSheet
        {...shareSheetProps}
        logContext={context}
        onDismiss={closeShareSheet}
        title={t('events:shareEventContent')}
        visible={isShareSheetOpen}
      />
    </>
  )
}
