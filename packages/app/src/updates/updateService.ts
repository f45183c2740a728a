import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import type {PendingUpdate} from './pendingUpdate'

type Progress = (received: number, total: number) => void

/** A page is always the newest one; only the local back end can offer it an update, for tests. */
export const updateService = {
  check: async (): Promise<PendingUpdate | null> => {
    const address = emulatedServicesAddress()
    if (!address) return null
    const reply: {update: PendingUpdate | null} = await (
      await fetch(`${address}/updates/check`)
    ).json()
    return reply.update
  },
  download: async (onProgress: Progress): Promise<void> => onProgress(1, 1),
}
