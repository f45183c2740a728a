import type {Database} from '../database/Database.ts'

type Device = {loginTimestamp?: number; timezone?: string}

/** The device that was used last knows where its owner is; nothing while none has told. */
export const zoneOfReader = (database: Database, userId: string) => {
  const devices = database.read<Record<string, Device>>(`userDevices/${userId}`) ?? {}
  const [latest] = Object.values(devices)
    .filter(({timezone}) => timezone)
    .toSorted((one, other) => (other.loginTimestamp ?? 0) - (one.loginTimestamp ?? 0))
  return latest?.timezone
}
