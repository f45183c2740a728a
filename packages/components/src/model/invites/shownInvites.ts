import {useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'

const shownIds = new Set<string>()
const listeners = createListeners()

/** Invitations that were already shown in this session. When the user closes one, it doesn't open again. */
export const shownInvites = {
  add: (inviteId: string) => {
    shownIds.add(inviteId)
    listeners.notify()
  },
  has: (inviteId: string) => shownIds.has(inviteId),
}

export const useIsInviteShown = (inviteId: string) =>
  useSyncExternalStore(listeners.subscribe, () => shownIds.has(inviteId))
