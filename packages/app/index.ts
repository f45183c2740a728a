import './src/start/environment'
import {startNotifications} from '@zorvi/components/src/model/notifications/push/startNotifications'
import {registerApp} from './src/start/registerApp'
import {startApp} from './src/start/startApp'

startNotifications()
startApp()
registerApp()
