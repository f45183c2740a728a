/** Fakes of the notification modules: shows notifications and delivers push messages. */
import type {Platform} from './declarations/libraries.ts'
import type {Answers} from './turboModules.ts'
import {until} from './until.ts'

export type Push = {data: Record<string, string>}
type Notification = {
  android?: {channelId?: string; style?: {messages?: {text?: string}[]}}
  body?: string
  id: string
  ios?: {sound?: string}
  push?: Push
}

type Channel = {id: string; name: string; sound?: string}

type System = {
  emit: (event: string, body: unknown) => void
  files: Map<string, Map<string, unknown>>
  isActive: () => boolean
  /** Id of the notification that opened the app. */
  openedBy?: string
  platform: Platform
  /** Starts a headless JS task. */
  startTask: (name: string, data: unknown) => void
  token: string
}

/** On Android, Notifee parses all texts as HTML, so that the text after a "<" disappears. */
const readHtml = (html: string) =>
  html
    .replace(/\s+/g, ' ')
    .replaceAll('<br>', '\n')
    .replace(/<[^>]*>?/g, '')
    .replaceAll('&lt;', '<')
    .replaceAll('&amp;', '&')

/**
 * In ms: on Android, Notifee reports presses as headless tasks, which start this long after the script
 * (HeadlessTask.kt).
 */
const headlessTaskDelay = 500
const openedPush = 'messaging_notification_opened'
const eventName = 'app.notifee.notification-event'
const describePress = (notification?: Notification) => ({
  detail: {notification, pressAction: {id: 'default'}},
  type: 1,
})

export const fakeNotifications = (system: System) => {
  const {emit, files, isActive, openedBy, platform, startTask, token} = system
  const isAndroid = platform === 'android'
  const getFile = <Item>(name: string) => {
    const file = files.get(name) ?? new Map<string, unknown>()
    files.set(name, file)
    return file as Map<string, Item>
  }
  const channels = getFile<Channel>('channels')
  const shown = getFile<Notification>('notifications')
  const opening = shown.get(openedBy ?? '')
  /** The initial notification is returned once; on Android, the activity's intent keeps it. */
  let pressed = opening
  const consumePressed = () => {
    const notification = pressed ?? (isAndroid ? opening : undefined)
    pressed = undefined
    return notification
  }

  const cancel = async (ids: string[]) => {
    for (const id of ids) shown.delete(id)
  }

  /** The text of a notification, or of the messages grouped in it. */
  const read = (id: string) => {
    const {android, body = ''} = shown.get(id) ?? {}
    const texts = android?.style?.messages?.map(({text = ''}) => text) ?? [body]
    return isAndroid ? texts.map(readHtml) : texts
  }

  const answers: Answers = {
    NotifeeApiModule: {
      cancelAllNotificationsWithIds: cancel,
      cancelDisplayedNotificationsWithIds: cancel,
      createChannels: async (list: Channel[]) => {
        for (const channel of list) channels.set(channel.id, channel)
      },
      displayNotification: async (notification: Notification) => {
        // Android doesn't show notifications of an unknown channel.
        if (isAndroid && !channels.has(notification.android?.channelId ?? '')) return
        shown.set(notification.id, notification)
      },
      getConstants: {ANDROID_API_LEVEL: isAndroid ? 35 : 0},
      getDisplayedNotifications: async () =>
        [...shown.values()].map(notification => ({id: notification.id, notification})),
      getInitialNotification: async () => {
        if (pressed?.push) return null
        const notification = consumePressed()
        return notification ? {notification, pressAction: {id: 'default'}} : null
      },
    },
    RNFBMessagingModule: {
      getInitialNotification: async () => (pressed?.push && consumePressed()?.push) ?? null,
      getToken: async () => token,
    },
  }
  const listenedEvents = new Set<string>()
  let undeliveredPush = opening?.push
  /** On iOS, Firebase stores the opened notification until the script adds a listener. */
  const deliverOpenedPush = () => {
    if (!undeliveredPush || !listenedEvents.has(openedPush)) return
    emit(`rnfb_${openedPush}`, undeliveredPush)
    undeliveredPush = undefined
  }
  if (opening && !opening.push) {
    const press = describePress(opening)
    if (isAndroid) setTimeout(() => startTask(eventName, press), headlessTaskDelay)
    else emit(`${eventName}-background`, press)
  }
  return {
    /** The names of the channels in Android's settings, by id. */
    readChannelNames: () => Object.fromEntries([...channels].map(([id, {name}]) => [id, name])),
    addListener: (name: string) => {
      listenedEvents.add(name)
      deliverOpenedPush()
    },
    answers,
    /** Whether a sound is played. On Android, the notification's channel decides. */
    isAudible: (id: string) => {
      const {android, ios} = shown.get(id) ?? {}
      return Boolean(isAndroid ? channels.get(android?.channelId ?? '')?.sound : ios?.sound)
    },
    /** Presses a notification. The app gets an event, and can also request it as initial notification. */
    press: (id: string) => {
      pressed = shown.get(id)
      const event = describePress(pressed)
      if (pressed?.push) {
        undeliveredPush = pressed.push
        deliverOpenedPush()
      } else if (isActive()) emit(eventName, event)
      else if (isAndroid) startTask(eventName, event)
      else emit(`${eventName}-background`, event)
    },
    receive: (push: Push) => {
      const message = {...push, messageId: 'any'}
      if (isActive()) emit('rnfb_messaging_message_received', message)
      else if (isAndroid) startTask('ReactNativeFirebaseMessagingHeadlessTask', message)
      else {
        // iOS shows the notification itself.
        const {body, id = 'unnamed'} = JSON.parse(push.data.notification ?? '{}')
        shown.set(id, {body, id, push: message})
      }
    },
    /** Waits for a notification, with the given text if any, and returns its id. */
    see: (text?: string) =>
      until(
        () => `No notification contains "${text}": ${[...shown.keys()].map(read).join(' | ')}`,
        () => {
          const id = [...shown.keys()].at(-1)
          return id && (!text || read(id).includes(text)) ? id : undefined
        },
      ),
    shown,
  }
}
