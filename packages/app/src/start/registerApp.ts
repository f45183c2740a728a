import {safeWrapSentry} from '@zorvi/components/src/model/analytics/services/errorReporting'
import {TranslationEngine} from '@zorvi/components/src/translations/TranslationEngine'
import {startAnnouncements} from '@zorvi/components/src/ui/announcements/announce'
import {keepFocusInPlace} from '@zorvi/components/src/ui/focus/keepFocusInPlace'
import {AppRegistry, type RootTag} from 'react-native'
import {App} from '../App'
import {loadFonts} from './fonts'

export const registerApp = () => {
  document.documentElement.lang = TranslationEngine.language
  startAnnouncements()
  keepFocusInPlace()
  AppRegistry.registerComponent('Zorvi', () => safeWrapSentry(App))
  const root: unknown = document.getElementById('root')
  void loadFonts().then(() =>
    AppRegistry.runApplication('Zorvi', {initialProps: {}, rootTag: root as RootTag}),
  )
}
