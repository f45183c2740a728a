import {QueryClientProvider} from '@tanstack/react-query'
import {type ComponentType, useEffect, useState} from 'react'
import {LogBox} from 'react-native'
import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@/config/ZorviConfigContext'
import {GetGalleryRoot} from '@/features/shell/gallery/GetGalleryRoot'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {MaterialTheme} from '@/ui/look/MaterialTheme'
import {hideSplash} from './start/splash'

const expectedWarnings = [
  'Currently we support only numbers in height prop',
  'Require cycle',
  'Story with id',
]

const createServices = () => ({
  config: GetZorviConfig(BuildSettings.BUILD_VARIANT),
  queryClient: createQueryClient(),
})

/** A gallery of UI components that replaces the app. */
export function GalleryApp() {
  const [Root, setRoot] = useState<ComponentType>()
  const [{config, queryClient}] = useState(createServices)
  useEffect(() => {
    LogBox.ignoreLogs(expectedWarnings)
    void GetGalleryRoot().then(root => {
      hideSplash()
      setRoot(() => root)
    })
  }, [])
  return (
    <QueryClientProvider client={queryClient}>
      <ZorviConfigContextProvider config={config}>
        <MaterialTheme>{Root && <Root />}</MaterialTheme>
      </ZorviConfigContextProvider>
    </QueryClientProvider>
  )
}
