import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {IncrementUserImpression} from './counters'

/**
 * Counts a visit when the screen opens and again when it closes, so that items that arrived in
 * between count as seen.
 */
export const useVisitCount = (screenName: string, isCounted = true) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (!isCounted) return undefined
    const count = () => void dispatch(IncrementUserImpression(screenName))
    count()
    return count
  }, [dispatch, isCounted, screenName])
}
