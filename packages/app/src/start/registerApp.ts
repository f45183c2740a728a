import {AppRegistry, type RootTag} from 'react-native'
import {safeWrapSentry} from '@/model/analytics/services/errorReporting'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {startAnnouncements} from '@/ui/announcements/announce'
import {restoreLostFocus} from '@/ui/focus/restoreLostFocus'
import {App} from '../App'
import {loadFonts} from './fonts'

export const registerApp = () => {
  document.documentElement.lang = TranslationEngine.language
  startAnnouncements()
  restoreLostFocus()
  AppRegistry.registerComponent('Zorvi', () => safeWrapSentry(App))
  const root: unknown = document.getElementById('root')
  void loadFonts().then(() =>
    AppRegistry.runApplication('Zorvi', {initialProps: {}, rootTag: root as RootTag}),
  )
}
