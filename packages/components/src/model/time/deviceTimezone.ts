const readName = () =>
  // The older way loads all that is needed to write dates, which browsers feel at the start.
  globalThis.Temporal?.Now.timeZoneId() || Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC'

let known = {name: '', offsets: ''}

/**
 * The name of the device's time zone, like "Asia/Tokyo". Asking for it takes long where lists count
 * days, so it is asked again only when the clock has moved to another zone.
 */
export const deviceTimezone = () => {
  const offsets = [0, 6].map(month => new Date(2026, month, 1).getTimezoneOffset()).join()
  if (offsets !== known.offsets) known = {name: readName(), offsets}
  return known.name
}
