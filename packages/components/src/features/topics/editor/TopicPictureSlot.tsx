import {StyleSheet, View} from 'react-native'
import type {UploadResult} from '../../../model/media/upload/uploadRecords'
import {useTranslation} from '../../../translations/useTranslation'
import {Squircle} from '../../../ui/cards/Squircle'
import {useShowSnackbar} from '../../../ui/overlays/snackbar/useShowSnackbar'
import {EditableImage} from '../../media/editableImage/EditableImage'
import {PictureFrame} from '../../media/editableImage/PictureFrame'

type TopicPictureSlotProps = {
  communityId: string
  imageUri: string
  isBusy: boolean
  onChange: (imageUri: string) => void
  onGenerate?: () => void
  onUploadStart: (picture: unknown, upload: Promise<UploadResult>) => void
  size: number
}

/** A small tile beside a topic's name that takes its picture. */
export function TopicPictureSlot(props: TopicPictureSlotProps) {
  const {communityId, imageUri, isBusy, onChange, onGenerate, onUploadStart, size} = props
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const tellFailure = async (upload: Promise<UploadResult>) => {
    const result = await upload.catch(() => undefined)
    if (!result?.success) showSnackbar({text: t('shared:uploadError'), variant: 'danger'})
  }
  return (
    <EditableImage
      aspectRatio={1}
      cropShape="square"
      imageUri={imageUri}
      onGenerateAiImage={onGenerate}
      onRemove={() => onChange('')}
      onUploadComplete={(_, result) => {
        if (result.success) onChange(result.downloadUrl)
      }}
      onUploadStart={(picture, upload) => {
        void tellFailure(upload)
        onUploadStart(picture, upload)
      }}
      storagePath={`communities/${communityId}/threads`}
      testID="Topic_Picture"
      width={size}
    >
      {imageUri || isBusy ? (
        <Squircle busy={isBusy} imageUri={imageUri} size={size} />
      ) : (
        <View style={[styles.empty, {width: size}]}>
          <PictureFrame iconSize={18} isUploading={false} onEdit={() => undefined} />
        </View>
      )}
    </EditableImage>
  )
}

const styles = StyleSheet.create({empty: {pointerEvents: 'none'}})
