import {
  type EventAttendance,
  type EventAttendanceRecord,
  type RsvpSectionDescriptor,
  ReservedRegistrationTypeId,
  RsvpStatus,
} from '@/model/events/eventRecords'

type Lists = {
  going: readonly string[]
  interested: readonly string[]
  invited: readonly string[]
  notGoing: readonly string[]
  waitlisted: readonly string[]
}

export type RsvpSection = {
  count: number
  descriptor: RsvpSectionDescriptor
  userIds: readonly string[]
}

export const countGuests = (rsvp: EventAttendanceRecord | undefined) =>
  Object.values(rsvp?.guests ?? {}).filter(Boolean).length

const findSectionUserIds = (
  {goingStatus, id, registrationTypeId = ''}: RsvpSectionDescriptor,
  lists: Lists,
  attendance: EventAttendance,
) => {
  switch (goingStatus) {
    case RsvpStatus.GOING:
      if (id === ReservedRegistrationTypeId.WAITLIST) return lists.waitlisted
      return !registrationTypeId || registrationTypeId === ReservedRegistrationTypeId.GOING
        ? lists.going
        : lists.going.filter(
            userId => attendance[userId]?.registrationTypeId === registrationTypeId,
          )
    case RsvpStatus.INTERESTED:
      return lists.interested
    case RsvpStatus.INVITED:
      return lists.invited
    case RsvpStatus.NOT_GOING:
      return lists.notGoing
    default:
      return []
  }
}

/**
 * Non-empty sections with their number of people, including guests. Guests with an account are also listed,
 * but count once.
 */
export const buildRsvpSections = (
  descriptors: readonly RsvpSectionDescriptor[],
  lists: Lists,
  attendance: EventAttendance,
): RsvpSection[] =>
  descriptors.flatMap(descriptor => {
    const userIds = findSectionUserIds(descriptor, lists, attendance)
    if (userIds.length === 0) return []
    if (descriptor.goingStatus !== RsvpStatus.GOING) {
      return [{count: userIds.length, descriptor, userIds}]
    }
    const attendees = userIds.filter(userId => attendance[userId])
    const count = attendees.reduce((sum, userId) => sum + 1 + countGuests(attendance[userId]), 0)
    return [{count, descriptor, userIds}]
  })

export type RsvpRow =
  | {isOpen: boolean; key: string; kind: 'section'; section: RsvpSection}
  | {key: string; kind: 'person'; position: number; section: RsvpSection; userId: string}

/** Flattens the sections into one list, so that FlatList renders only visible rows. */
export const buildRsvpRows = (
  sections: readonly RsvpSection[],
  toggled: Readonly<Record<string, boolean>>,
): RsvpRow[] =>
  sections.flatMap(section => {
    const {expanded = false, id} = section.descriptor
    const isOpen = toggled[id] ?? expanded
    const people = isOpen ? section.userIds : []
    return [
      {isOpen, key: `section-${id}`, kind: 'section' as const, section},
      ...people.map((userId, index) => ({
        key: `${id}-${userId}`,
        kind: 'person' as const,
        position: index + 1,
        section,
        userId,
      })),
    ]
  })
