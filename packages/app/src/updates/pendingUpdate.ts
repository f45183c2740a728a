import {storage} from '@/model/store/storage/storage'

/** An over-the-air update that is available on the server or already downloaded. */
export type PendingUpdate = {
  description: string
  failedInstall: boolean
  isMandatory: boolean
  /** Downloaded, but not installed yet. */
  isPending: boolean
  label: string
  packageHash: string
  packageSize: number
}

const storageKey = 'LastInstalledUpdate'

export const storeInstalledHash = (packageHash: string) => storage.set(storageKey, packageHash)

/**
 * If an update is offered again after it was installed, it has failed to start and was rolled back. It is
 * ignored, because a mandatory update would otherwise be installed at every start.
 */
export const ignoreFailedInstall = (update: PendingUpdate | null): PendingUpdate | null => {
  if (!update || update.failedInstall) return null
  const wasInstalled = !update.isPending && update.packageHash === storage.getString(storageKey)
  return wasInstalled ? null : update
}

/** Properties for analytics events about an update. */
export const updateProperties = ({isPending: _, ...properties}: PendingUpdate) => properties
