import {notificationLibrary} from './push/notificationLibrary'

export const clearAppIconBadge = () => {
  notificationLibrary.setBadge(0).catch(() => undefined)
}
