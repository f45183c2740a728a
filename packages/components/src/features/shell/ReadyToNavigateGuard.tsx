import type {ReactNode} from 'react'
import {useSelector} from 'react-redux'
import {selectReadyToNavigate} from '@/model/navigation/navigationSelectors'

/** No screen is drawn before the stored state is back and trimmed. */
export function ReadyToNavigateGuard({children}: {children: ReactNode}) {
  return useSelector(selectReadyToNavigate) ? children : null
}
