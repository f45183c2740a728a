/** The name of the device's time zone, like "Asia/Tokyo". */
export const deviceTimezone = () => Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC'
