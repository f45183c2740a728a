import type {Database} from '../database/Database.ts'

type Device = {loginTimestamp?: number; timezone?: string}

/** Time zone of the device that signed in last, or undefined if no device has sent one. */
export const zoneOfReader = (database: Database, userId: string) => {
  const devices = database.read<Record<string, Device>>(`userDevices/${userId}`) ?? {}
  const [latest] = Object.values(devices)
    .filter(({timezone}) => timezone)
    .toSorted((one, other) => (other.loginTimestamp ?? 0) - (one.loginTimestamp ?? 0))
  return latest?.timezone
}
