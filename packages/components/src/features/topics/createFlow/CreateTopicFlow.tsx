import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroStep} from '@/ui/flow/GandroStep'
import {removeExtraHistoryEntry} from '@/ui/flow/useSystemBack'
import {StyleConstants} from '@/ui/look/styleConstants'
import type {CreatedTopic} from '../editor/useCreateTopic'
import {ConfirmStep} from './ConfirmStep'
import {
  CreateTopicFlowContextProvider,
  CreateTopicFlowSteps as Steps,
} from './CreateTopicFlowContext'
import {MessageStep} from './MessageStep'
import {SettingsStep} from './SettingsStep'

/** Creates a topic in steps, starting with its first message. */
export function CreateTopicFlow() {
  const navigation = useZorviNavigation()
  const continueWhenFocused = useContinueWhenFocused()
  /** Removes the flow's extra browser history entry before navigating, after its steps have unmounted. */
  const leaveFlow = (navigate: () => void) =>
    setTimeout(() => void removeExtraHistoryEntry().then(navigate))
  const open = (topic: CreatedTopic) =>
    leaveFlow(() => navigation.goToTopic(topic, {replace: true}))
  return (
    <CreateTopicFlowContextProvider>
      <GandroContainer
        containerWidth={StyleConstants.BREAKPOINT_XS}
        context="createTopicFlow"
        onComplete={(topic?: CreatedTopic) => topic && continueWhenFocused(() => open(topic))}
        onDismiss={isCompleted => !isCompleted && leaveFlow(navigation.goBack)}
      >
        <GandroStep component={MessageStep} screenName={Steps.MESSAGE} />
        <GandroStep component={SettingsStep} screenName={Steps.SETTINGS} />
        <GandroStep component={ConfirmStep} screenName={Steps.CONFIRM} />
      </GandroContainer>
    </CreateTopicFlowContextProvider>
  )
}
