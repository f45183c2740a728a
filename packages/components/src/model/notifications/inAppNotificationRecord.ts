/** The action when the user presses a banner. */
export const Notification_InApp_Action = {
  AppReview: 'AppReview',
  AppStore: 'AppStore',
  DeepLink: 'DeepLink',
  MembershipSheet: 'MembershipSheet',
  Url: 'Url',
} as const
export type Notification_InApp_Action =
  (typeof Notification_InApp_Action)[keyof typeof Notification_InApp_Action]

export const Notification_InApp_Type = {
  DonationsDemo: 'DonationsDemo',
  Membership: 'Membership',
} as const
export type Notification_InApp_Type =
  (typeof Notification_InApp_Type)[keyof typeof Notification_InApp_Type]

/** Of several banners, the one with the highest number shows. @public */
export enum Notification_InApp_Priority {
  Low = 1,
  Medium = 10,
  High = 100,
  Urgent = 1000,
}

/** An in-app banner for one user; times in milliseconds. */
export type InAppNotificationRecord = {
  action?: Notification_InApp_Action
  deepLink?: string
  /** added when loaded; not in the stored record */
  id?: string
  priority?: number
  textLine1?: string
  textLine2?: string
  timestampCreated?: number
  timestampExpiration?: number
  /** when the user last pressed or closed it */
  timestampLastInteraction?: number
  /** conditions for showing it, all optional */
  trigger?: {
    /** a semver range */
    appVersion?: string
    communityId?: string
    inAppReview?: boolean
    os?: string
    /** days until it shows again after an interaction; if absent, it doesn't */
    rateLimitDays?: number
  }
  type?: Notification_InApp_Type
  url?: string
}
