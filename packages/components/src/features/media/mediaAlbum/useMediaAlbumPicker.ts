import type {
  MediaAlbumReference,
  MediaAlbumUploadSource,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {useImagePicker} from '../picker/useImagePicker'
import {useUploadSnackbar} from '../upload/useUploadSnackbar'
import {useAddPickedMediaToAlbumMutation} from './useAddPickedMediaToAlbumMutation'

/** Lets the person pick photos and videos for an album, and tells how the upload went. */
export const useMediaAlbumPicker = ({
  context,
  uploadSource,
  ...place
}: MediaAlbumReference & {context: string; uploadSource: MediaAlbumUploadSource}) => {
  const addMedia = useAddPickedMediaToAlbumMutation({context, entityId: place.entityId})
  const {launchImagePicker} = useImagePicker({context, multiple: true})
  const tellUploader = useUploadSnackbar()
  const {t} = useTranslation()

  const tellFailure = (text: string) =>
    tellUploader({header: t('shared:error'), text, variant: 'danger'})

  return async () => {
    const leftOut: string[] = []
    // It never fails.
    const assets = await launchImagePicker({selectionLimit: 99}, text => leftOut.push(text))
    if (!assets.length) return
    const withLeftOut = (text: string) => [text, ...leftOut].join(textSeparator())
    try {
      const result = await addMedia({...place, assets, uploadSource})
      const failures = result.filter(({status}) => status === 'rejected').length
      if (failures) tellFailure(withLeftOut(t('shared:uploadErrorWithCount', {count: failures})))
      else {
        tellUploader({
          header: t('shared:uploadComplete'),
          text: withLeftOut(t('shared:uploadFinishedWithCount', {count: assets.length})),
        })
      }
    } catch {
      tellFailure(t('shared:uploadError'))
    }
  }
}
