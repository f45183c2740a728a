import {AppRegistry, type RootTag} from 'react-native'
import {App} from '../App'

export const registerApp = () => {
  AppRegistry.registerComponent('Zorvi', () => App)
  const root: unknown = document.getElementById('root')
  AppRegistry.runApplication('Zorvi', {initialProps: {}, rootTag: root as RootTag})
}
