import type {RefObject} from 'react'
import type {HostInstance} from 'react-native'

/** Phones have elements like a browser's, but no page that knows where the focus is. */
export const useNextStops = (_controls: RefObject<HostInstance | null>): void => undefined
