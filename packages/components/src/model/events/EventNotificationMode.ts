/** Who is notified when an event is published or changed. */
export const EventNotificationMode = {
  ALL_MEMBERS: 'allMembers',
  RSVPED_ONLY: 'rsvpedOnly',
  SILENT: 'silent',
} as const
export type EventNotificationMode =
  (typeof EventNotificationMode)[keyof typeof EventNotificationMode]
