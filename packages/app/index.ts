import './src/start/environment'
import {startNotifications} from '@/model/notifications/push/startNotifications'
import {startTranslations} from '@/translations/startTranslations'
import {registerApp} from './src/start/registerApp'
import {startApp} from './src/start/startApp'

// First: the phone's settings list the kinds of notifications by name.
startTranslations()
startNotifications()
startApp()
registerApp()
