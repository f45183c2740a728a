import {createHolds} from '@/model/store/holds'

const joinsUnderWay = createHolds()
/** For whatever lets somebody into a group, or asks for it. */
export const useJoinUnderWayMark = joinsUnderWay.useHold

/** Whether a page that left now would take an unsent request with it. */
export const useIsJoinUnderWay = joinsUnderWay.useIsHeld
