import {useRoute} from '@react-navigation/native'
import {View} from 'react-native'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import type {RouteOf} from '../../model/navigation/screenTable'
import {NewGroupFlow} from './NewGroupFlow'

export function NewGroupFlowScreen() {
  const {params} = useRoute<RouteOf<'NewGroupFlowScreen'>>()
  return (
    <View style={SharedStyles.screenContainer}>
      <NewGroupFlow context={params?.context} />
    </View>
  )
}
