import {use} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {getServerTimestamp} from '@/model/data/database/getServerTimestamp'
import {writeWhileConnected} from '@/model/data/database/writeWhileConnected'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {AllPhotosAlbumId} from '@/model/media/mediaRecords'
import {MimeTypeForExtension} from '@/model/media/mimeTypes'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import {
  ACTION_ADD_ALBUM_PHOTOS,
  ACTION_DROP_COMMUNITY_PHOTO,
  ACTION_REMOVE_ALBUM_PHOTOS,
  ACTION_STORE_COMMUNITY_PHOTO,
} from '@/model/media/photosActions'
import {type PickedImage, useImageUploader} from '@/model/media/upload/ImageUploaderContext'
import type {UploadedMedia} from '@/model/media/upload/uploadRecords'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {type PickedAsset, useImagePicker} from '../picker/useImagePicker'
import {useUploadSnackbar} from '../upload/useUploadSnackbar'

const toPicture = ({fileName, height, mimeType, uri, width}: PickedAsset): PickedImage => ({
  contentType: mimeType ?? MimeTypeForExtension(fileName),
  height,
  localUri: uri,
  photoId: randomUuid(),
  width,
})

/** Uploads photos to albums of the surrounding group. */
export const useAlbumUploader = () => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const showUploadSnackbar = useUploadSnackbar()
  const {t} = useTranslation()
  const uploader = useImageUploader()
  const userId = useSelector(selectActiveUserId)
  const {isPicking, launchImagePicker} = useImagePicker({
    context: 'AlbumUploader',
    mediaTypes: ['images'],
    multiple: true,
  })

  /** Shows the local file in the album immediately. The back end's record replaces it. */
  const addLocalPhoto = (albumId: string, picture: PickedImage) => {
    const {contentType, height, localUri, photoId, width} = picture
    const file = {
      contentType,
      dimensionsHeight: height,
      dimensionsWidth: width,
      url: localUri,
    }
    const photo = {imageHighRes: file, ownerId: userId, photoId}
    dispatch(ACTION_STORE_COMMUNITY_PHOTO({communityId, photo, photoId}))
    dispatch(ACTION_ADD_ALBUM_PHOTOS({albumId, communityId, photoIds: [photoId]}))
  }

  /** Adds an uploaded photo to the album. If that fails, the photo stays in the group. */
  const addToAlbum = async (albumId: string, photoId: string) => {
    // The back end adds every photo to the "All Photos" album.
    if (albumId === AllPhotosAlbumId) return
    try {
      await dispatch(PhotosFirebase.addPhotosToAlbum(communityId, albumId, [photoId]))
    } catch (error) {
      logger.logError(error, 'error adding a photo to its album', {albumId, communityId})
      dispatch(ACTION_REMOVE_ALBUM_PHOTOS({albumId, communityId, photoIds: [photoId]}))
      showUploadSnackbar({text: t('groupSettings:addPhotosFailed'), variant: 'danger'})
    }
  }

  /** Creates the upload record from which a database trigger creates the group's photo. */
  const createUploadRecord = (
    {height, photoId, width}: PickedImage,
    result: UploadedMedia,
    creationTimestamp: number,
  ) =>
    writeWhileConnected(() =>
      FirebaseDatabase().ref('/uploadMetadata').push({
        contentType: result.contentType,
        creationTimestamp,
        refCommunityId: communityId,
        refOwnerId: userId,
        refPhotoId: photoId,
        source: 'communityPhotoAlbum',
        sourceHeight: height,
        sourceWidth: width,
        storageBucket: result.storageBucket,
        storagePath: result.storagePath,
        storageUrl: result.downloadUrl,
      }),
    )

  const uploadPicture = async (albumId: string, picture: PickedImage, time: Promise<number>) => {
    const folder = `uploads/communityPhotos/${communityId}`
    addLocalPhoto(albumId, picture)
    try {
      const result = await dispatch(uploader.uploadImage(folder, picture))
      if (result.success) {
        await createUploadRecord(picture, result, await time)
        await addToAlbum(albumId, picture.photoId)
        return true
      }
    } catch (error) {
      logger.logError(error, 'one image upload failed')
    }
    dispatch(ACTION_DROP_COMMUNITY_PHOTO({communityId, photoId: picture.photoId}))
    return false
  }

  const uploadPictures = async (albumId: string, pictures: readonly PickedImage[]) => {
    // Uploads in parallel, with timestamps in the order in which the photos were picked.
    const pickedAt = getServerTimestamp()
    const uploads = pictures.map((picture, index) =>
      uploadPicture(
        albumId,
        picture,
        pickedAt.then(time => time + index),
      ),
    )
    const results = await Promise.all(uploads)
    const count = results.filter(isUploaded => !isUploaded).length
    if (!count) return
    showUploadSnackbar({
      header: t('shared:error'),
      text: t('shared:uploadErrorWithCount', {count}),
      variant: 'danger',
    })
  }

  /** Lets the user pick photos and uploads them. Returns their number. */
  const uploadMultiple = async ({albumId, context}: {albumId: string; context: string}) => {
    logger.logEvent(AnalyticsEvent.ALBUM_ADD_FROM_PHONE, {albumId, context})
    const assets = await launchImagePicker()
    const numImages = assets.length
    logger.logEvent(AnalyticsEvent.ALBUM_ADD_COMPLETE, {albumId, context, numImages})
    await uploadPictures(albumId, assets.map(toPicture))
    return numImages
  }

  return {isPicking, uploadMultiple, uploadPictures}
}
