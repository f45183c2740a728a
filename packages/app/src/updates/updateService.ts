import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'
import type {PendingUpdate} from './pendingUpdate'

type Progress = (received: number, total: number) => void

/** Web pages are always up to date. Only the local back end offers updates, for tests. */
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
