import {createSharedFlag} from '@/model/store/sharedFlag'

const joinsUnderWay = createSharedFlag()
/** For whatever lets somebody into a group, or asks for it. */
export const useJoinUnderWayMark = joinsUnderWay.useSetFlag

/** Whether a page that left now would take an unsent request with it. */
export const useIsJoinUnderWay = joinsUnderWay.useIsSet
