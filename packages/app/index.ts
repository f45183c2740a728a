import './src/start/environment'
import {startNotifications} from '@/model/notifications/push/startNotifications'
import {startTranslations} from '@/translations/startTranslations'
import {registerApp} from './src/start/registerApp'
import {startApp} from './src/start/startApp'

// Must run first: notification channels have translated names in Android's settings.
startTranslations()
startNotifications()
startApp()
registerApp()
