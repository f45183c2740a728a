/** Whom a publication or a change of an event is told. */
export const EventNotificationMode = {
  ALL_MEMBERS: 'allMembers',
  RSVPED_ONLY: 'rsvpedOnly',
  SILENT: 'silent',
} as const
export type EventNotificationMode =
  (typeof EventNotificationMode)[keyof typeof EventNotificationMode]
