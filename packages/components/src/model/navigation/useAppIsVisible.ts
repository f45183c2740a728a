import {Platform} from 'react-native'
import {useIsInFront} from '@/model/device/useIsInFront'

/** Whether the person can see the app. Only iOS tells; elsewhere it counts as visible. */
export const useAppIsVisible = () => useIsInFront() || Platform.OS !== 'ios'
