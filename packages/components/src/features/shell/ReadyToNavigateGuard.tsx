import type {ReactNode} from 'react'
import {useSelector} from 'react-redux'
import {selectReadyToNavigate} from '@/model/navigation/navigationSelectors'

/** Renders screens only after the persisted state is restored and cleaned up. */
export function ReadyToNavigateGuard({children}: {children: ReactNode}) {
  return useSelector(selectReadyToNavigate) ? children : null
}
