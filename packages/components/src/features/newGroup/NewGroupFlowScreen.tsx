import {useRoute} from '@react-navigation/native'
import {View} from 'react-native'
import type {RouteOf} from '@/model/navigation/screenTable'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewGroupFlow} from './NewGroupFlow'

export function NewGroupFlowScreen() {
  const {params} = useRoute<RouteOf<'NewGroupFlowScreen'>>()
  return (
    <View style={SharedStyles.screenContainer}>
      <NewGroupFlow context={params?.context} />
    </View>
  )
}
