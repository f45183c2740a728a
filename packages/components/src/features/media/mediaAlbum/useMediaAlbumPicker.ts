import type {
  MediaAlbumReference,
  MediaAlbumUploadSource,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {useImagePicker} from '../picker/useImagePicker'
import {useUploadSnackbar} from '../upload/useUploadSnackbar'
import {useAddPickedMediaToAlbumMutation} from './useAddPickedMediaToAlbumMutation'

/** Lets the user pick photos and videos for an album, and shows the result of the upload. */
export const useMediaAlbumPicker = ({
  context,
  uploadSource,
  ...albumReference
}: MediaAlbumReference & {context: string; uploadSource: MediaAlbumUploadSource}) => {
  const addMedia = useAddPickedMediaToAlbumMutation({context, entityId: albumReference.entityId})
  const {isPicking, launchImagePicker} = useImagePicker({context, multiple: true})
  const showUploadSnackbar = useUploadSnackbar()
  const {t} = useTranslation()

  const showFailure = (text: string) =>
    showUploadSnackbar({header: t('shared:error'), text, variant: 'danger'})

  const pickMedia = async () => {
    const skippedTexts: string[] = []
    // Never rejects.
    const assets = await launchImagePicker({selectionLimit: 99}, text => skippedTexts.push(text))
    if (!assets.length) return
    const appendSkipped = (text: string) => [text, ...skippedTexts].join(textSeparator())
    try {
      const result = await addMedia({...albumReference, assets, uploadSource})
      const failures = result.filter(({status}) => status === 'rejected').length
      if (failures) showFailure(appendSkipped(t('shared:uploadErrorWithCount', {count: failures})))
      else {
        showUploadSnackbar({
          header: t('shared:uploadComplete'),
          text: appendSkipped(t('shared:uploadFinishedWithCount', {count: assets.length})),
        })
      }
    } catch {
      showFailure(t('shared:uploadError'))
    }
  }
  return {isPicking, pickMedia}
}
