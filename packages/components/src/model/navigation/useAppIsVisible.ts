import {Platform} from 'react-native'
import {useIsInForeground} from '@/model/device/useIsInForeground'

/** Whether the user can see the app. Only iOS reports it; other platforms count as visible. */
export const useAppIsVisible = () => useIsInForeground() || Platform.OS !== 'ios'
