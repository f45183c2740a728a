import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'

/** Only browsers have a focus order to change. */
export const useTabAfterOpener = (_controls: RefObject<HostInstance | null>): void => undefined
