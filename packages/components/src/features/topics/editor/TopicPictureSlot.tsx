import {StyleSheet, View} from 'react-native'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {PictureFrame} from '@/features/media/editableImage/PictureFrame'
import type {UploadResult} from '@/model/media/upload/uploadRecords'
import {Squircle} from '@/ui/cards/Squircle'

type TopicPictureSlotProps = {
  communityId: string
  imageUri: string
  isBusy: boolean
  onChange: (imageUri: string) => void
  onGenerate?: () => void
  onUploadStart: (picture: unknown, upload: Promise<UploadResult>) => void
  size: number
  /** Undefined for a new topic. */
  threadId?: string
}

/** A small image picker next to the topic's name. */
export function TopicPictureSlot(props: TopicPictureSlotProps) {
  const {communityId, imageUri, isBusy, onChange, onGenerate, onUploadStart, size, threadId} = props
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
      onUploadStart={onUploadStart}
      recordId={threadId}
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
