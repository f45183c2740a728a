import {useNavigation} from '@react-navigation/native'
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

/** Leads to a new topic by its first message. */
export function CreateTopicFlow() {
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  /** Once its steps are gone, the flow takes along what it has put into a browser's history. */
  const leaveFlow = (goOn: () => void) =>
    setTimeout(() => void removeExtraHistoryEntry().then(goOn))
  const open = (topic: CreatedTopic) => {
    // Whoever has gone back meanwhile finds it in the list.
    if (screen.isFocused()) navigation.goToTopic(topic, {replace: true})
  }
  return (
    <CreateTopicFlowContextProvider>
      <GandroContainer
        containerWidth={StyleConstants.BREAKPOINT_XS}
        context="createTopicFlow"
        onComplete={(topic?: CreatedTopic) => topic && leaveFlow(() => open(topic))}
        onDismiss={isCompleted => !isCompleted && leaveFlow(navigation.goBack)}
      >
        <GandroStep component={MessageStep} screenName={Steps.MESSAGE} />
        <GandroStep component={SettingsStep} screenName={Steps.SETTINGS} />
        <GandroStep component={ConfirmStep} screenName={Steps.CONFIRM} />
      </GandroContainer>
    </CreateTopicFlowContextProvider>
  )
}
