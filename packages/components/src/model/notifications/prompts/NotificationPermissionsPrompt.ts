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

/** The occasions on which the app asks whether it may notify. */
export const NotificationPermissionsPrompt = Object.fromEntries(
  contexts.map(context => [context, context]),
) as {[Context in NotificationPermissionsPrompt]: Context}

/** Under these keys the time of a "Not now" is stored, on every platform. */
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
  body: string
  impressionElement: string
  /** Once declined it never comes back. */
  once?: boolean
  title: string
}

const newGroup = {
  body: 'Notifications help you stay updated on your group.',
  impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOINED_GROUP,
  title: 'Turn on notifications',
}

/** What the app says before the system asks; English in every language. */
export const softPrompts: Record<NotificationPermissionsPrompt, SoftPrompt> = {
  DIRECT_CHAT_SCREEN: {
    body: 'Stay in the loop! Get notified when people send you a message.',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_PRIVATE_CHAT_SCREEN,
    title: 'Enable notifications?',
  },
  EVENT_DETAILS_SCREEN: {
    body: 'Zorvi will help you be in the right place at the right time!',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_EVENTS_SCREEN,
    title: 'Allow event change and reminder notifications?',
  },
  FIRST_RUN: {
    body: 'Stay up to date with your events and groups.',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_APP_START,
    once: true,
    title: 'Turn on notifications',
  },
  GROUP_CHAT_SCREEN: {
    body: 'You can mute any chat at anytime.',
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_CONVERSATIONS_SCREEN,
    title: 'Want to be notified when your group is messaging?',
  },
  JOINED_FIRST_GROUP: newGroup,
  NEWGROUP_SCREEN: newGroup,
  REQUESTED_TO_JOIN_COMMUNITY: {
    body: "When your group approves your request, you'll receive a notification.",
    impressionElement: ImpressionElements.IOS_NOTIFICATION_PERMISSIONS_PROMPT_JOIN_COMMUNITY_SCREEN,
    title: 'Get updates on your request',
  },
}
