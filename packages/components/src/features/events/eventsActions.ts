import {createAction} from '@reduxjs/toolkit'

/** The payload is the id of the event that is looked at. */
export const ActiveEventChanged = createAction<string>('events/ActiveEventChanged')

/** What an attendance record tells about the person. */
type Attendee = {fullName?: string; profilePhotoUrl?: string}

/** Everybody's attendance of an event, by user id. */
export const EntireEventAttendanceUpdated = createAction<{
  activeUserId: string
  attendance: Record<string, Attendee>
  eventId: string
}>('events/EntireEventAttendanceUpdated')

/** Without a record the person no longer takes part. */
export const OneEventAttendanceUpdated = createAction<{
  eventAttendance: Attendee | null
  eventId: string
  userId: string
}>('events/OneEventAttendanceUpdated')
