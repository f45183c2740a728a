import {AppRegistry} from 'react-native'
import {safeWrapSentry} from '@/model/analytics/services/errorReporting'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {App} from '../App'

export const registerApp = () => {
  AppRegistry.registerComponent('Zorvi', () => {
    // Runs for each window. The user may have changed the phone's language since the last one.
    void TranslationEngine.changeLanguage()
    return safeWrapSentry(App)
  })
}
