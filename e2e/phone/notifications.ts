/** The system's notifications, and the pushes that it hands to the app. */
import type {Platform} from './declarations/libraries.ts'
import type {Answers} from './turboModules.ts'
import {until} from './until.ts'

export type Push = {data: Record<string, string>}
type Notification = {
  android?: {channelId?: string; style?: {messages?: {text?: string}[]}}
  body?: string
  id: string
  push?: Push
}

type System = {
  emit: (event: string, body: unknown) => void
  files: Map<string, Map<string, unknown>>
  isInFront: () => boolean
  /** The notification that was pressed to open the app. */
  openedBy?: string
  platform: Platform
  /** Runs a part of the script that needs no screen. */
  startTask: (name: string, data: unknown) => void
  token: string
}

/** Android's half of the library takes all words for HTML: a "<" begins something that isn't shown. */
const readHtml = (html: string) =>
  html
    .replace(/\s+/g, ' ')
    .replaceAll('<br>', '\n')
    .replace(/<[^>]*>?/g, '')
    .replaceAll('&lt;', '<')
    .replaceAll('&amp;', '&')

/** Between the start of Android's script and the presses that it is told as tasks (HeadlessTask.kt). */
const untilTasks = 500
const openedPush = 'messaging_notification_opened'
const eventName = 'app.notifee.notification-event'
const describePress = (notification?: Notification) => ({
  detail: {notification, pressAction: {id: 'default'}},
  type: 1,
})

export const playNotifications = (system: System) => {
  const {emit, files, isInFront, openedBy, platform, startTask, token} = system
  const isAndroid = platform === 'android'
  const keep = <Item>(name: string) => {
    const kept = files.get(name) ?? new Map<string, unknown>()
    files.set(name, kept)
    return kept as Map<string, Item>
  }
  const channels = keep<object>('channels')
  const shown = keep<Notification>('notifications')
  const opening = shown.get(openedBy ?? '')
  /** Whoever asks is told once; Android goes on telling an activity what opened it. */
  let pressed = opening
  const takePressed = () => {
    const notification = pressed ?? (isAndroid ? opening : undefined)
    pressed = undefined
    return notification
  }

  const cancel = async (ids: string[]) => {
    for (const id of ids) shown.delete(id)
  }

  /** What stands on it: its text, or the messages that it gathers. */
  const read = (id: string) => {
    const {android, body = ''} = shown.get(id) ?? {}
    const texts = android?.style?.messages?.map(({text = ''}) => text) ?? [body]
    return isAndroid ? texts.map(readHtml) : texts
  }

  const answers: Answers = {
    NotifeeApiModule: {
      cancelAllNotificationsWithIds: cancel,
      cancelDisplayedNotificationsWithIds: cancel,
      createChannels: async (list: {id: string}[]) => {
        for (const channel of list) channels.set(channel.id, channel)
      },
      displayNotification: async (notification: Notification) => {
        // Android hides what comes for a channel that it doesn't know.
        if (isAndroid && !channels.has(notification.android?.channelId ?? '')) return
        shown.set(notification.id, notification)
      },
      getConstants: {ANDROID_API_LEVEL: isAndroid ? 35 : 0},
      getDisplayedNotifications: async () =>
        [...shown.values()].map(notification => ({id: notification.id, notification})),
      getInitialNotification: async () => {
        if (pressed?.push) return null
        const notification = takePressed()
        return notification ? {notification, pressAction: {id: 'default'}} : null
      },
    },
    RNFBMessagingModule: {
      getInitialNotification: async () => (pressed?.push && takePressed()?.push) ?? null,
      getToken: async () => token,
    },
  }
  const heard = new Set<string>()
  let waiting = opening?.push
  /** An iPhone's library keeps it until the script listens. */
  const tellOpenedPush = () => {
    if (!waiting || !heard.has(openedPush)) return
    emit(`rnfb_${openedPush}`, waiting)
    waiting = undefined
  }
  if (opening && !opening.push) {
    const press = describePress(opening)
    if (isAndroid) setTimeout(() => startTask(eventName, press), untilTasks)
    else emit(`${eventName}-background`, press)
  }
  return {
    addListener: (name: string) => {
      heard.add(name)
      tellOpenedPush()
    },
    answers,
    /** A finger on a notification. The app is told of it, and may also ask. */
    press: (id: string) => {
      pressed = shown.get(id)
      const event = describePress(pressed)
      if (pressed?.push) {
        waiting = pressed.push
        tellOpenedPush()
      } else if (isInFront()) emit(eventName, event)
      else if (isAndroid) startTask(eventName, event)
      else emit(`${eventName}-background`, event)
    },
    receive: (push: Push) => {
      const message = {...push, messageId: 'any'}
      if (isInFront()) emit('rnfb_messaging_message_received', message)
      else if (isAndroid) startTask('ReactNativeFirebaseMessagingHeadlessTask', message)
      else {
        // Apple's phones show it by themselves.
        const {body, id = 'unnamed'} = JSON.parse(push.data.notification ?? '{}')
        shown.set(id, {body, id, push: message})
      }
    },
    /** The newest one's id, once it says so. */
    see: (text?: string) =>
      until(
        () => `Nothing shown says ${text}: ${[...shown.keys()].map(read).join(' | ')}`,
        () => {
          const id = [...shown.keys()].at(-1)
          return id && (!text || read(id).includes(text)) ? id : undefined
        },
      ),
    shown,
  }
}
