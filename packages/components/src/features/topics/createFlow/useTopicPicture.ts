import {useContext, useRef, useState} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {type GeneratedImageAnswer, readGeneratedImage} from '@/model/media/generatedImage'
import {useAssetUploader} from '@/model/media/upload/useAssetUploader'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useUploadStatus} from '../useUploadStatus'
import {CreateTopicFlowContext} from './CreateTopicFlowContext'

type ImageRequest = {payload: {content: string; type: 'topic-image'}; type: 'generatedImage'}

/** The image of a new topic: uploaded by the user, or generated from the first message. */
export const useTopicPicture = () => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const [{message}, setDraft] = useContext(CreateTopicFlowContext)
  const [isGenerating, setIsGenerating] = useState(false)
  const upload = useUploadStatus()
  // A generated image doesn't replace one that was chosen meanwhile.
  const latestChoice = useRef(0)
  const choose = (chatImage: string) => {
    latestChoice.current += 1
    setDraft(draft => ({...draft, chatImage}))
  }
  const {mutateAsync} = useApiCreateMutation<GeneratedImageAnswer, ImageRequest>({
    networkMode: 'always',
  })
  const uploadAsset = useAssetUploader({storagePath: `communities/${communityId}/threads`})

  const generate = async () => {
    setIsGenerating(true)
    const choice = latestChoice.current
    try {
      const payload = {content: message, type: 'topic-image'} as const
      const answer = await mutateAsync({payload, type: 'generatedImage'})
      const {dataUrl, ...size} = readGeneratedImage(answer)
      const result = await uploadAsset({fileName: '', localUri: dataUrl, ...size})
      if (!result.success) throw new Error('The picture could not be stored')
      if (choice === latestChoice.current) choose(result.downloadUrl)
    } catch (error) {
      logger.logError(error, 'CreateTopicFlow: Failed to generate image')
      if (choice === latestChoice.current) choose('')
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    }
    setIsGenerating(false)
  }
  return {
    choose,
    generate: () => void generate(),
    imagePending: isGenerating || upload.isUploading,
    onUploadStart: upload.onUploadStart,
  }
}
