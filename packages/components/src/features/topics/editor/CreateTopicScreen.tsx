import {useState} from 'react'
import {View} from 'react-native'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {ExperimentFlags} from '../../../model/analytics/experiments/ExperimentFlags'
import {CreateTopicFlow} from '../createFlow/CreateTopicFlow'
import {CreateTopic} from './CreateTopic'
import {EditChatContextProvider} from './EditChatContext'

export function CreateTopicScreen() {
  // A setting that arrives later would throw away what was entered.
  const [isGuided] = useState(() => ExperimentFlags.Topics_CreateFlow.value())
  return (
    <View style={SharedStyles.screenContainer}>
      <EditChatContextProvider>
        {isGuided ? <CreateTopicFlow /> : <CreateTopic />}
      </EditChatContextProvider>
    </View>
  )
}
