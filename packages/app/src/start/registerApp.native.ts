import {safeWrapSentry} from '@zorvi/components/src/model/analytics/services/errorReporting'
import {AppRegistry} from 'react-native'
import {App} from '../App'

export const registerApp = () => {
  AppRegistry.registerComponent('Zorvi', () => safeWrapSentry(App))
}
