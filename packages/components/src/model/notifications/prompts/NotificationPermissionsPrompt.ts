import type {TextKey} from '@/translations/textKeys'

const contexts = [
  'DIRECT_CHAT_SCREEN',
  'EVENT_DETAILS_SCREEN',
  'FIRST_RUN',
  'GROUP_CHAT_SCREEN',
  'JOINED_FIRST_GROUP',
  'NEWGROUP_SCREEN',
  'REQUESTED_TO_JOIN_COMMUNITY',
] as const

export type NotificationPermissionsPrompt = (typeof contexts)[number]

/** Where the app asks for permission to show notifications. */
export const NotificationPermissionsPrompt = Object.fromEntries(
  contexts.map(context => [context, context]),
) as {[Context in NotificationPermissionsPrompt]: Context}

/** The keys under which the time of a "Not now" is stored, on every platform. */
export const ImpressionElements = {
  IOS_NOTIFICATION_PERMISSIONS_PROMPT_APP_START: 'IOS_NOTIFICATION_PERMISSIONS_PROMPT_APP_START',
  IOS_NOTIFICATION_PERMISSIONS_PROMPT_CONVERSATIONS_SCREEN:
    'IOS_NOTIFICATION_PERMISSIONS_PROMPT_CONVERSATIONS_SUMMARY_SCREEN',
  IOS_NOTIFICATION_PERMISSIONS_PROMPT_EVENTS_SCREEN:
    'IOS_NOTIFICATION_PERMISSIONS_PROMPT_EVENTS_SUMMARY_SCREEN',
  IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOINED_GROUP:
    'IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOINED_GROUP',
  IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOIN_COMMUNITY_SCREEN:
    'IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOIN_COMMUNITY_SCREEN',
  IOS_NOTIFICATION_PERMISSIONS_PROMPT_PRIVATE_CHAT_SCREEN:
    'IOS_NOTIFICATION_PERMISSIONS_PROMPT_PRIVATE_CHAT_SCREEN',
} as const

type SoftPrompt = {
  body: TextKey
  impressionElement: string
  /** Never shown again once declined. */
  once?: boolean
  title: TextKey
}

const newGroup: SoftPrompt = {
  body: 'softPrompts:newGroup.body',
  impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOINED_GROUP,
  title: 'softPrompts:newGroup.title',
}

/** The texts of the app's own prompt, which precedes the system's. */
export const softPrompts: Record<NotificationPermissionsPrompt, SoftPrompt> = {
  DIRECT_CHAT_SCREEN: {
    body: 'softPrompts:directChat.body',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_PRIVATE_CHAT_SCREEN,
    title: 'softPrompts:directChat.title',
  },
  EVENT_DETAILS_SCREEN: {
    body: 'softPrompts:event.body',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_EVENTS_SCREEN,
    title: 'softPrompts:event.title',
  },
  FIRST_RUN: {
    body: 'softPrompts:firstRun.body',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_APP_START,
    once: true,
    title: 'softPrompts:firstRun.title',
  },
  GROUP_CHAT_SCREEN: {
    body: 'softPrompts:groupChat.body',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_CONVERSATIONS_SCREEN,
    title: 'softPrompts:groupChat.title',
  },
  JOINED_FIRST_GROUP: newGroup,
  NEWGROUP_SCREEN: newGroup,
  REQUESTED_TO_JOIN_COMMUNITY: {
    body: 'softPrompts:requestedToJoin.body',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOIN_COMMUNITY_SCREEN,
    title: 'softPrompts:requestedToJoin.title',
  },
}
