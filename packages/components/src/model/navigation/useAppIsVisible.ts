import {useEffect, useState} from 'react'
import {AppState, Platform} from 'react-native'

const isVisibleIn = (state: string | null | undefined) => state === 'active' || state === 'inactive'

/** Whether the person can see the app. Only iOS tells; elsewhere it counts as visible. */
export const useAppIsVisible = () => {
  const [isVisible, setIsVisible] = useState(
    () => Platform.OS !== 'ios' || isVisibleIn(AppState.currentState),
  )
  useEffect(() => {
    if (Platform.OS !== 'ios') return undefined
    const subscription = AppState.addEventListener('change', state =>
      setIsVisible(isVisibleIn(state)),
    )
    return () => subscription.remove()
  }, [])
  return isVisible
}
