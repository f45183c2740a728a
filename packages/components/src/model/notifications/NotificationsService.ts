import {BuildSettings} from '@/config/settings'
import {GetZorviConfig} from '@/config/ZorviConfig'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {openAppLink} from '@/model/navigation/links/appLinks'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {impressionLastTimestampSelector} from '@/model/store/appStateSelectors'
import {type AppStateState, ImpressionHappened} from '@/model/store/appStateSlice'
import type {AppThunk} from '@/model/store/thunk'
import {DAY} from '@/model/time/durations'
import {openPermissionSettings} from './devicePermissions'
import {readNotificationStatus, requestNotificationStatus} from './notificationStatus'
import {
  type NotificationPermissionsPrompt,
  softPrompts,
} from './prompts/NotificationPermissionsPrompt'
import {softPromptDialog} from './prompts/softPromptDialog'
import {notificationLibrary} from './push/notificationLibrary'
import {FirebaseUpdateFcmToken, updateNotificationPermissions} from './userDevice'

type PromptRootState = {appState: AppStateState}

const promptCooldown = 30 * DAY
/** How long to wait for the back end to store a new permission, in ms. */
const backEndTimeout = 3000

/** Only one prompt is open at a time; further requests are dropped. */
let isPromptOpen = false

const waitForTimeout = () => new Promise<void>(resolve => setTimeout(resolve, backEndTimeout))

/** Reads and requests the permission to show notifications. */
export class NotificationsService {
  /** Whether the system would still show its permission prompt. */
  static canRequestNotificationPermissions = async () =>
    (await readNotificationStatus()) === 'denied'

  static hasPermissions = async () =>
    ['granted', 'limited'].includes(await readNotificationStatus())

  static shouldRequestPermissions =
    (context: NotificationPermissionsPrompt): AppThunk<Promise<boolean>, PromptRootState> =>
    async (_, getState) => {
      if (GetZorviConfig(BuildSettings.BUILD_VARIANT).E2E_TEST_MODE) return false
      if (!(await NotificationsService.canRequestNotificationPermissions())) return false
      const {impressionElement, once = false} = softPrompts[context]
      const declinedAt = impressionLastTimestampSelector(getState(), impressionElement)
      return !(once && declinedAt > 0) && declinedAt < Date.now() - promptCooldown
    }

  /** Shows the app's own prompt before the system's, if the system would still show one. */
  static requestPermissionsWithPrompt =
    (context: NotificationPermissionsPrompt): AppThunk<Promise<void>> =>
    async dispatch => {
      if (isPromptOpen) return
      isPromptOpen = true
      const mayAsk = await dispatch(NotificationsService.shouldRequestPermissions(context)).catch(
        () => false,
      )
      if (!mayAsk) {
        isPromptOpen = false
        return
      }
      const properties = {context, permission: 'notifications'}
      AppLoggingService.logEvent(AnalyticsEvent.Permissions_ZorviPrompt, properties)
      const allow = async () => {
        AppLoggingService.logEvent(AnalyticsEvent.Permissions_ZorviPrompt_Allow, properties)
        try {
          await dispatch(NotificationsService.requestPermissionsWithoutPrompt(properties))
        } catch (error) {
          AppLoggingService.logError(error, 'requesting the notification permission failed')
        }
      }
      const onAnswer = async (isAllowed?: boolean) => {
        if (isAllowed) await allow()
        else if (isAllowed === false) {
          AppLoggingService.logEvent(AnalyticsEvent.Permissions_ZorviPrompt_Reject, properties)
          dispatch(ImpressionHappened(softPrompts[context].impressionElement))
        }
        isPromptOpen = false
      }
      softPromptDialog.set({context, onAnswer: isAllowed => void onAnswer(isAllowed)})
    }

  /**
   * Shows the system's prompt, or opens the settings where the user can change the answer. Returns
   * false if the app can't open those settings (in browsers).
   */
  static requestPermissionsWithoutPrompt =
    (properties: Record<string, string> = {}): AppThunk<Promise<boolean>, AuthRootState> =>
    async (_, getState) => {
      const status = await readNotificationStatus()
      if (status === 'granted') return true
      if (status === 'blocked') return openPermissionSettings()
      if (status !== 'denied') {
        openAppLink(ZorviLinks.MyAccount_Notifications())
        return true
      }
      const about = {...properties, permission: 'notifications'}
      AppLoggingService.logEvent(AnalyticsEvent.Permissions_SystemPrompt, about)
      const answer = await requestNotificationStatus()
      AppLoggingService.logEvent(AnalyticsEvent.Permissions_Changed, {...about, status: answer})
      AppLoggingService.logEvent(
        answer === 'granted'
          ? AnalyticsEvent.Permissions_SystemPrompt_Allow
          : AnalyticsEvent.Permissions_SystemPrompt_Reject,
        about,
      )
      if (answer !== 'granted') return true
      const userId = selectActiveUserId(getState())
      await Promise.race([
        FirebaseUpdateFcmToken(userId, AppLoggingService),
        updateNotificationPermissions(userId),
        waitForTimeout(),
      ])
      return true
    }

  /** Removes a chat's notifications when the user opens the chat. */
  static removeThreadNotifications = async (threadId: string) => {
    if (!threadId) return
    const ids = (await notificationLibrary.list())
      .filter(({notification: {android, ios}}) =>
        [android?.groupId, ios?.threadId].includes(threadId),
      )
      .flatMap(({id}) => id ?? [])
    if (ids.length > 0) await notificationLibrary.cancel(ids)
  }

  /** Notifications contain names and messages, which the next user of the phone must not read. */
  static removeAllNotifications = async () => {
    const ids = (await notificationLibrary.list()).flatMap(({id}) => id ?? [])
    if (ids.length > 0) await notificationLibrary.cancel(ids)
  }

  static updateNotificationPermissions = updateNotificationPermissions
}
