import {useContext, useState} from 'react'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {saveCommunityProfile} from '@/model/groups/profile/saveCommunityProfile'
import type {UploadResult} from '@/model/media/upload/uploadRecords'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useFailureToast} from '@/ui/overlays/useFailureToast'
import {TestId} from '@/ui/testIds/TestId'
import {useNewGroupFlowState} from '../NewGroupFlowContext'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'

/** Asks for the group's photo. */
export function NewGroupPhoto() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const showFailure = useFailureToast()
  const showSnackbar = useShowSnackbar()
  const {onNext} = useContext(GandroContext)
  const [{communityId, communityName, communityPhotoUri}, update] = useNewGroupFlowState()
  const [isBusy, setIsBusy] = useState(false)
  const [savedPhotoUri, setSavedPhotoUri] = useState('')

  const handleUpload = (result: UploadResult) => {
    setIsBusy(false)
    if (result.success) update({communityPhotoUri: result.downloadUrl})
    else showFailure(undefined)
  }

  const submit = async () => {
    if (isBusy) return
    setIsBusy(true)
    if (communityPhotoUri !== savedPhotoUri) {
      try {
        await saveCommunityProfile(communityId, {heroImageUrl: communityPhotoUri}, logger)
        setSavedPhotoUri(communityPhotoUri)
      } catch (error) {
        // Shows the error and continues, because the photo can be added later.
        logger.logError(error, "failed to save the group's photo", {communityId})
        showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
      }
    }
    setIsBusy(false)
    await onNext()
  }

  return (
    <NewGroupNavContainer
      busy={isBusy}
      onNext={() => void submit()}
      screen={NewGroupFlowSteps.GROUP_PHOTO}
      testIdNext={TestId.NewGroup_PhotoSubmit}
    >
      <StepIntro title={t('newGroup:photoTitle')}>
        {t('newGroup:photoInstructions', {communityName})}
      </StepIntro>
      <EditableImage
        aspectRatio={1}
        cropShape="square"
        imageUri={communityPhotoUri}
        onRemove={() => update({communityPhotoUri: ''})}
        onUploadComplete={(_picture, result) => handleUpload(result)}
        onUploadStart={() => setIsBusy(true)}
        storagePath={`communities/${communityId}/heroImage`}
      />
    </NewGroupNavContainer>
  )
}
