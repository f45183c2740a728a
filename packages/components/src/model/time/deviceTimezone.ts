const readName = () =>
  // The older way loads all that is needed to write dates, which browsers feel at the start.
  globalThis.Temporal?.Now.timeZoneId() || Intl.DateTimeFormat().resolvedOptions().timeZone || 'UTC'

/** What the clock of the script counts in. */
let ofClock = {name: '', offsets: ''}
/** Where the device is by now, if its script still counts in the zone that it began in, as phones' do. */
let ofDevice: string | undefined

/**
 * The name of the device's time zone, like "Asia/Tokyo". Asking for it takes long where lists count
 * days, so it is asked again only when the clock has moved to another zone, or the person was away.
 */
export const deviceTimezone = () => {
  const offsets = [0, 6].map(month => new Date(2026, month, 1).getTimezoneOffset()).join()
  if (offsets !== ofClock.offsets) {
    ofClock = {name: readName(), offsets}
    ofDevice = undefined
  }
  return ofDevice ?? ofClock.name
}

/** For the return to the app: people travel meanwhile. */
export const rereadTimezone = () => {
  deviceTimezone()
  const name = readName()
  ofDevice = name === ofClock.name ? undefined : name
}

/** The device's time zone where the script's own clock doesn't follow it. */
export const zoneBesideClock = () => ofDevice
