import {AppRegistry, type RootTag} from 'react-native'
import {safeWrapSentry} from '@zorvi/components/src/features/analytics/errorReporting'
import {App} from '../App'

export const registerApp = () => {
  AppRegistry.registerComponent('Zorvi', () => safeWrapSentry(App))
  const root: unknown = document.getElementById('root')
  AppRegistry.runApplication('Zorvi', {initialProps: {}, rootTag: root as RootTag})
}
