import {AppRegistry} from 'react-native'
import {App} from '../App'

export const registerApp = () => {
  AppRegistry.registerComponent('Zorvi', () => App)
}
