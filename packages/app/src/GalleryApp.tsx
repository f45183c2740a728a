import {QueryClientProvider} from '@tanstack/react-query'
import {BuildSettings} from '@zorvi/components/src/config/settings'
import {GetZorviConfig} from '@zorvi/components/src/config/ZorviConfig'
import {ZorviConfigContextProvider} from '@zorvi/components/src/config/ZorviConfigContext'
import {GetGalleryRoot} from '@zorvi/components/src/features/shell/gallery/GetGalleryRoot'
import {createQueryClient} from '@zorvi/components/src/model/data/calls/queryClient'
import {MaterialTheme} from '@zorvi/components/src/ui/look/MaterialTheme'
import {type ComponentType, useEffect, useState} from 'react'
import {LogBox} from 'react-native'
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

/** The gallery of components in place of the app. */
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
