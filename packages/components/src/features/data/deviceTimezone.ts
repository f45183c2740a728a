/** The name of the device's time zone, like "Asia/Tokyo". */
export const deviceTimezone = () =>
  // The older way loads all that is needed to write dates, which browsers feel at the start.
  globalThis.Temporal?.Now.timeZoneId() || Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC'
