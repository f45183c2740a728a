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

/** Adds photos to the albums of the screen's group. */
export const useAlbumUploader = () => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const tellUploader = useUploadSnackbar()
  const {t} = useTranslation()
  const uploader = useImageUploader()
  const userId = useSelector(selectActiveUserId)
  const {launchImagePicker} = useImagePicker({
    context: 'AlbumUploader',
    mediaTypes: ['images'],
    multiple: true,
  })

  /** A tile at once, from the file on this device; the back end's record takes its place. */
  const showPicture = (albumId: string, picture: PickedImage) => {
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

  /** It stands in the group by then, whatever becomes of its place in the album. */
  const addToAlbum = async (albumId: string, photoId: string) => {
    // The back end lists every photo in the album of all.
    if (albumId === AllPhotosAlbumId) return
    try {
      await dispatch(PhotosFirebase.addPhotosToAlbum(communityId, albumId, [photoId]))
    } catch (error) {
      logger.logError(error, 'error adding a photo to its album', {albumId, communityId})
      dispatch(ACTION_REMOVE_ALBUM_PHOTOS({albumId, communityId, photoIds: [photoId]}))
      tellUploader({text: t('groupSettings:addPhotosFailed'), variant: 'danger'})
    }
  }

  /** The back end makes the group's photo of it, which stands in the album by this time. */
  const publish = (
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
    showPicture(albumId, picture)
    try {
      const result = await dispatch(uploader.uploadImage(folder, picture))
      if (result.success) {
        await publish(picture, result, await time)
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
    // They keep the order in which they were picked, though none waits for a larger one before it.
    const pickedAt = getServerTimestamp()
    const uploads = pictures.map((picture, index) =>
      uploadPicture(
        albumId,
        picture,
        pickedAt.then(time => time + index),
      ),
    )
    const outcomes = await Promise.all(uploads)
    const count = outcomes.filter(isDone => !isDone).length
    if (!count) return
    tellUploader({
      header: t('shared:error'),
      text: t('shared:uploadErrorWithCount', {count}),
      variant: 'danger',
    })
  }

  /** Lets the person pick photos and uploads them; answers how many. */
  const uploadMultiple = async ({albumId, context}: {albumId: string; context: string}) => {
    logger.logEvent(AnalyticsEvent.ALBUM_ADD_FROM_PHONE, {albumId, context})
    const assets = await launchImagePicker()
    const numImages = assets.length
    logger.logEvent(AnalyticsEvent.ALBUM_ADD_COMPLETE, {albumId, context, numImages})
    await uploadPictures(albumId, assets.map(toPicture))
    return numImages
  }

  return {uploadMultiple, uploadPictures}
}
