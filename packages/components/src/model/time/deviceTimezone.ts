const readTimezoneName = () => {
  // `Intl.DateTimeFormat` loads formatting data, which slows down the start in browsers.
  const name =
    globalThis.Temporal?.Now.timeZoneId() || Intl.DateTimeFormat().resolvedOptions().timeZone
  // Browsers that don't know the system's time zone use UTC. They report another name, which they don't accept.
  return name && name !== 'Etc/Unknown' ? name : 'UTC'
}

/** The time zone that the JavaScript runtime's `Date` uses. */
let runtimeZone = {name: '', offsets: ''}
/**
 * The device's current time zone, if `Date` doesn't follow it: on phones, the runtime keeps the
 * time zone that it started in.
 */
let changedZone: string | undefined

/**
 * The name of the device's time zone, like "Asia/Tokyo". Reading it is slow, so the cached name is
 * used until the offsets of `Date` change or the user returns to the app.
 */
export const deviceTimezone = () => {
  const offsets = [0, 6].map(month => new Date(2026, month, 1).getTimezoneOffset()).join()
  if (offsets !== runtimeZone.offsets) {
    runtimeZone = {name: readTimezoneName(), offsets}
    changedZone = undefined
  }
  return changedZone ?? runtimeZone.name
}

/** Called when the user returns to the app, possibly in another time zone. */
export const rereadTimezone = () => {
  deviceTimezone()
  const name = readTimezoneName()
  changedZone = name === runtimeZone.name ? undefined : name
}

/** The device's time zone if `Date` doesn't follow it, otherwise undefined. */
export const getChangedTimezone = () => changedZone
