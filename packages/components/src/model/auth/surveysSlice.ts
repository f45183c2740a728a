import {createAction, createReducer, isAnyOf} from '@reduxjs/toolkit'
import {AppReset} from '@/model/store/appActions'
import {SignedInAction, SigningOutAction} from './authActions'

export type SurveysState = {
  /** When the satisfaction survey is due; 0 while that is open. */
  FIELD_NPS_SCHEDULED_TIMESTAMP: number
}

/** The person has answered or waved the satisfaction survey away. */
export const ACTION_HIDE_NPS_BANNER = createAction('surveys/ACTION_HIDE_NPS_BANNER')

const DAYS_BETWEEN_SURVEYS = 90
const initialState: SurveysState = {FIELD_NPS_SCHEDULED_TIMESTAMP: 0}

/** The same time of day, also when the clocks change in between. */
const inDays = (days: number) => {
  const date = new Date()
  return date.setDate(date.getDate() + days)
}

export const SurveyReducer = createReducer(initialState, builder =>
  builder
    .addCase(SignedInAction, state => {
      // Spread over the days, so that answers come in all the time.
      state.FIELD_NPS_SCHEDULED_TIMESTAMP ||= inDays(
        Math.round(Math.random() * DAYS_BETWEEN_SURVEYS),
      )
    })
    .addCase(ACTION_HIDE_NPS_BANNER, state => {
      state.FIELD_NPS_SCHEDULED_TIMESTAMP = inDays(DAYS_BETWEEN_SURVEYS)
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
