import {useSyncExternalStore} from 'react'
import {createListeners} from '@/model/store/createListeners'
import {createSharedFlag} from '@/model/store/sharedFlag'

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

const celebrations = createSharedFlag()
export const useMarkInviteCelebrated = celebrations.useSetFlag

/** Whether an invitation is being celebrated. It can be opened although the celebration is an overlay. */
export const useIsInviteCelebrated = celebrations.useIsSet
