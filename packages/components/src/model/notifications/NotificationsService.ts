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

const restAfterRefusal = 30 * DAY
/** Milliseconds that the back end gets to hear of a new permission. */
const patience = 3000

/** One question at a time; whoever asks meanwhile is not queued. */
let isAsking = false

const later = () => new Promise<void>(resolve => setTimeout(resolve, patience))

/** Whether the app may notify, and how it asks. */
export class NotificationsService {
  /** Whether the system would still show its own question. */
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
      return !(once && declinedAt > 0) && declinedAt < Date.now() - restAfterRefusal
    }

  /** Asks in the app's own words first, where the system would still ask. */
  static requestPermissionsWithPrompt =
    (context: NotificationPermissionsPrompt): AppThunk<Promise<void>> =>
    async dispatch => {
      if (isAsking) return
      isAsking = true
      const mayAsk = await dispatch(NotificationsService.shouldRequestPermissions(context)).catch(
        () => false,
      )
      if (!mayAsk) {
        isAsking = false
        return
      }
      const properties = {context, permission: 'notifications'}
      AppLoggingService.logEvent(AnalyticsEvent.Permissions_ZorviPrompt, properties)
      const allow = async () => {
        AppLoggingService.logEvent(AnalyticsEvent.Permissions_ZorviPrompt_Allow, properties)
        try {
          await dispatch(NotificationsService.requestPermissionsWithoutPrompt(properties))
        } catch (error) {
          AppLoggingService.logError(error, 'asking to notify failed')
        }
      }
      const onAnswer = async (isAllowed?: boolean) => {
        if (isAllowed) await allow()
        else if (isAllowed === false) {
          AppLoggingService.logEvent(AnalyticsEvent.Permissions_ZorviPrompt_Reject, properties)
          dispatch(ImpressionHappened(softPrompts[context].impressionElement))
        }
        isAsking = false
      }
      softPromptDialog.set({context, onAnswer: isAllowed => void onAnswer(isAllowed)})
    }

  /**
   * Lets the system ask, or leads to where the answer can be changed. False: the person is blocked and
   * has to find that place alone.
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
        later(),
      ])
      return true
    }

  /** Whoever opens a chat has heard of it. */
  static removeThreadNotifications = async (threadId: string) => {
    if (!threadId) return
    const ids = (await notificationLibrary.list())
      .filter(({notification: {android, ios}}) =>
        [android?.groupId, ios?.threadId].includes(threadId),
      )
      .flatMap(({id}) => id ?? [])
    if (ids.length > 0) await notificationLibrary.cancel(ids)
  }

  /** They carry names and texts: nobody else who takes the phone shall read them. */
  static removeAllNotifications = async () => {
    const ids = (await notificationLibrary.list()).flatMap(({id}) => id ?? [])
    if (ids.length > 0) await notificationLibrary.cancel(ids)
  }

  static updateNotificationPermissions = updateNotificationPermissions
}
