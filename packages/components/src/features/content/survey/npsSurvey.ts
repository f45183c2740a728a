import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {SurveyExcludedUserIds} from '@/config/settings'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {ACTION_HIDE_NPS_BANNER, type SurveysState} from '@/model/auth/surveysSlice'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {DAY} from '@/model/time/durations'

type SurveysRootState = {surveys: SurveysState}

const openDays = 7

/** The survey is offered for a week from its time on; a time that was never set is long past. */
export const resolveSurveyStatus = (scheduledAt: number, now: number) => {
  if (now - scheduledAt >= openDays * DAY) return 'expired'
  return scheduledAt < now ? 'visible' : 'idle'
}

const selectNpsSurveyScheduleTimestamp = ({surveys}: SurveysRootState) =>
  surveys.FIELD_NPS_SCHEDULED_TIMESTAMP ?? 0

/** Reads the clock once, when the screen appears: nobody is surprised in the middle of something. */
export const useIsNpsSurveyDue = () => {
  const dispatch = useAppDispatch()
  const scheduledAt = useSelector(selectNpsSurveyScheduleTimestamp)
  const userId = useSelector((state: AuthRootState) => selectActiveUserId(state))
  const [now] = useState(() => Date.now())
  const status = resolveSurveyStatus(scheduledAt, now)
  const isExpired = status === 'expired'
  useEffect(() => {
    if (isExpired) dispatch(ACTION_HIDE_NPS_BANNER())
  }, [dispatch, isExpired])
  return userId !== '' && !SurveyExcludedUserIds.has(userId) && status === 'visible'
}
