import {createSharedFlag} from '@/model/store/sharedFlag'

const pendingJoins = createSharedFlag()
/** Set while the user is joining a group, or a request to join is about to be sent. */
export const useMarkJoinPending = pendingJoins.useSetFlag

/** Whether leaving the page now would cancel a join or an unsent request. */
export const useIsJoinPending = pendingJoins.useIsSet
