import {useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'

const shownIds = new Set<string>()
const listeners = createListeners()

/**
 * Invitations that the person has seen in this run of the app. Whoever closes one comes back to where
 * they were, and stays there.
 */
export const shownInvites = {
  add: (inviteId: string) => {
    shownIds.add(inviteId)
    listeners.notify()
  },
  has: (inviteId: string) => shownIds.has(inviteId),
}

export const useIsInviteShown = (inviteId: string) =>
  useSyncExternalStore(listeners.subscribe, () => shownIds.has(inviteId))
