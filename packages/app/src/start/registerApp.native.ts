import {AppRegistry} from 'react-native'
import {safeWrapSentry} from '@/model/analytics/services/errorReporting'
import {App} from '../App'

export const registerApp = () => {
  AppRegistry.registerComponent('Zorvi', () => safeWrapSentry(App))
}
