/** What the device's form for a new calendar entry is filled with. */
export type CalendarEntry = {
  /** in UTC, as "2024-03-27T21:46:52.559Z" */
  endDate: string
  location: string
  notes: string
  startDate: string
  title: string
}

export type CalendarFormResult = {
  /** "DONE" where nobody tells: Android and web calendars never do. */
  action: 'CANCELED' | 'DONE' | 'SAVED'
  calendarItemIdentifier?: string
  eventIdentifier?: string
}
