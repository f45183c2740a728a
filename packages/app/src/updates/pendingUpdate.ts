import {storage} from '@/model/store/storage/storage'

/** A newer script that waits on the update server or already on the device. */
export type PendingUpdate = {
  description: string
  failedInstall: boolean
  isMandatory: boolean
  /** Already downloaded, waiting for its install. */
  isPending: boolean
  label: string
  packageHash: string
  packageSize: number
}

const storageKey = 'LastInstalledUpdate'

export const rememberInstall = (packageHash: string) => storage.set(storageKey, packageHash)

/**
 * An update that was installed and is offered again did not start and was rolled back. It counts as
 * none, or a mandatory one would be installed at every start.
 */
export const withoutFailedInstall = (update: PendingUpdate | null): PendingUpdate | null => {
  if (!update || update.failedInstall) return null
  const wasInstalled = !update.isPending && update.packageHash === storage.getString(storageKey)
  return wasInstalled ? null : update
}

/** What every event about an update tells. */
export const updateProperties = ({isPending: _, ...properties}: PendingUpdate) => properties
