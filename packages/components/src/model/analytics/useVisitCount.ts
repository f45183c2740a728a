import {useEffect} from 'react'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {IncrementUserImpression} from './counters'

/** Counts a visit as it begins and as it ends: what came meanwhile has been seen. */
export const useVisitCount = (screenName: string, isCounted = true) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (!isCounted) return undefined
    const count = () => void dispatch(IncrementUserImpression(screenName))
    count()
    return count
  }, [dispatch, isCounted, screenName])
}
