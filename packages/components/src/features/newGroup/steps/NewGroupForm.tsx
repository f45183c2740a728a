import {useContext, useEffect, useState} from 'react'
import {Keyboard} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {isNameTooShort} from '@/model/groups/nameRules'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {useFailureToast} from '@/ui/overlays/useFailureToast'
import {TestId} from '@/ui/testIds/TestId'
import {useNewGroupFlowState} from '../NewGroupFlowContext'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'
import {useSaveGroupName} from '../useSaveGroupName'

type NewGroupFormState = 'idle' | 'invalidName' | 'submitting'

/** Creates the group, or renames it if the user comes back to this step. */
export function NewGroupForm() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const [{communityId, communityName}, update] = useNewGroupFlowState()
  const [savedName, setSavedName] = useState(communityName)
  const [state, setState] = useState<NewGroupFormState>('idle')
  const saveGroupName = useSaveGroupName()
  const showFailure = useFailureToast()
  const isTooShort = state === 'invalidName' && isNameTooShort(communityName)

  useEffect(() => void WarmUpFunction('community-createCommunity', logger), [logger])

  const submit = async () => {
    if (state === 'submitting') return
    const name = communityName.trim()
    Keyboard.dismiss()
    update({communityName: name})
    logger.logEvent(AnalyticsEvent.NEW_GROUP_SUBMIT, {communityId, name})
    if (isNameTooShort(name)) {
      logger.logEvent(AnalyticsEvent.NEW_GROUP_ERROR, {communityId, error: 'invalid-group-name'})
      setState('invalidName')
      return
    }
    setState('submitting')
    try {
      update({communityId: await saveGroupName(communityId, name)})
      setSavedName(name)
      setState('idle')
      await onNext()
    } catch (error) {
      logger.logError(error, 'failed to create/update group', {communityId})
      setState('idle')
      showFailure(error)
    }
  }

  return (
    <NewGroupNavContainer
      busy={state === 'submitting'}
      onNext={() => void submit()}
      screen={NewGroupFlowSteps.GROUP_NAME}
      testIdNext={TestId.NewGroup_NameSubmit}
    >
      <StepIntro title={t('newGroup:groupNameTitle')}>
        {t('newGroup:groupPrivacyInstructions')}
      </StepIntro>
      <NewZorviTextInput
        autoCapitalize="words"
        editable={state !== 'submitting'}
        error={isTooShort}
        label={t('newGroup:groupName')}
        onChangeText={name => update({communityName: name})}
        onSubmitEditing={() => void submit()}
        returnKeyType="done"
        testID="new-group-name-field"
        value={communityName}
      />
      {isTooShort && <ErrorMessage text={t('groupSettings:groupNameError')} />}
      <LeaveGuard
        hasUnsavedChanges={communityName.trim() !== savedName}
        isSaving={state === 'submitting'}
      />
    </NewGroupNavContainer>
  )
}
