import {useContext} from 'react'
import {t} from '@/translations/translate'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {TopicAudience} from '../editor/TopicAudience'
import {CreateTopicFlowContext, CreateTopicFlowSteps} from './CreateTopicFlowContext'
import {CreateTopicFlowNavContainer} from './CreateTopicFlowNavContainer'

export function SettingsStep() {
  const [{isPrivate, roleIds}, setDraft] = useContext(CreateTopicFlowContext)
  return (
    <CreateTopicFlowNavContainer
      screen={CreateTopicFlowSteps.SETTINGS}
      testIdNext="CreateTopic_Next-settings"
    >
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('topics:updateSettings')}
      </ZorviTypography>
      <TopicAudience
        isPrivate={isPrivate}
        onChange={audience => setDraft(draft => ({...draft, ...audience}))}
        roleIds={roleIds}
      />
    </CreateTopicFlowNavContainer>
  )
}
