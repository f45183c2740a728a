import {type RouteProp, useRoute} from '@react-navigation/native'
import {lazy, Suspense} from 'react'

/** In a browser nobody else downloads it. */
const ControlsPage = lazy(async () => {
  const {ControlsPage: page} = await import('../../ui/gallery/ControlsPage')
  return {default: page}
})

type ControlsParams = {ControlsScreen: {group?: string} | undefined}

/** For those who draw screens: /developer/controls?group=buttons */
export function ControlsScreen() {
  const {params} = useRoute<RouteProp<ControlsParams, 'ControlsScreen'>>()
  return (
    <Suspense>
      <ControlsPage group={params?.group} />
    </Suspense>
  )
}
