import {createAction, createReducer, isAnyOf} from '@reduxjs/toolkit'
import {AppReset} from '@/model/store/appActions'
import {SignedInAction, SigningOutAction} from './authActions'

export type SurveysState = {
  /** When the satisfaction survey is due; 0 if not scheduled yet. */
  FIELD_NPS_SCHEDULED_TIMESTAMP: number
}

/** The user has answered or dismissed the satisfaction survey. */
export const ACTION_HIDE_NPS_BANNER = createAction('surveys/ACTION_HIDE_NPS_BANNER')

const DAYS_BETWEEN_SURVEYS = 90
const initialState: SurveysState = {FIELD_NPS_SCHEDULED_TIMESTAMP: 0}

/** Uses calendar days, so the time of day stays the same when daylight saving time changes. */
const daysFromNow = (days: number) => {
  const date = new Date()
  return date.setDate(date.getDate() + days)
}

export const SurveyReducer = createReducer(initialState, builder =>
  builder
    .addCase(SignedInAction, state => {
      // A random day spreads the surveys of all users evenly.
      state.FIELD_NPS_SCHEDULED_TIMESTAMP ||= daysFromNow(
        Math.round(Math.random() * DAYS_BETWEEN_SURVEYS),
      )
    })
    .addCase(ACTION_HIDE_NPS_BANNER, state => {
      state.FIELD_NPS_SCHEDULED_TIMESTAMP = daysFromNow(DAYS_BETWEEN_SURVEYS)
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
