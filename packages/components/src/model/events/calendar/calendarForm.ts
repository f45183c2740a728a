/** The initial values of the calendar's form for a new entry. */
export type CalendarEntry = {
  /** in UTC, as "2024-03-27T21:46:52.559Z" */
  endDate: string
  location: string
  notes: string
  startDate: string
  title: string
}

export type CalendarFormResult = {
  /** "DONE" if the result is unknown, as always on Android and the web. */
  action: 'CANCELED' | 'DONE' | 'SAVED'
  calendarItemIdentifier?: string
  eventIdentifier?: string
}
