import {type RouteProp, useRoute} from '@react-navigation/native'
import {ControlsPage} from '../../ui/gallery/ControlsPage'

type ControlsParams = {ControlsScreen: {group?: string} | undefined}

/** For those who draw screens: /developer/controls?group=buttons */
export function ControlsScreen() {
  const {params} = useRoute<RouteProp<ControlsParams, 'ControlsScreen'>>()
  return <ControlsPage group={params?.group} />
}
