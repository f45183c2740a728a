import {useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {SurveyExcludedUserIds} from '@/config/settings'
import {type AuthRootState, selectActiveUserId} from '@/model/auth/authSelectors'
import {ACTION_HIDE_NPS_BANNER, type SurveysState} from '@/model/auth/surveysSlice'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {DAY} from '@/model/time/durations'

type SurveysRootState = {surveys: SurveysState}

const visibleDays = 7

/** The survey is visible for a week after `scheduledAt`. If unset (0), it has expired. */
export const resolveSurveyStatus = (scheduledAt: number, now: number) => {
  if (now - scheduledAt >= visibleDays * DAY) return 'expired'
  return scheduledAt < now ? 'visible' : 'idle'
}

const selectNpsSurveyScheduleTimestamp = ({surveys}: SurveysRootState) =>
  surveys.FIELD_NPS_SCHEDULED_TIMESTAMP ?? 0

/**
 * Reads the time once, when the screen mounts, so that the survey doesn't appear while the user is doing
 * something else.
 */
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
