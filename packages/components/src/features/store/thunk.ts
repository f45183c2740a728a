import type {ThunkDispatch, UnknownAction} from '@reduxjs/toolkit'

/** Dispatches thunks whatever part of the state they read. */
export type AppDispatch = ThunkDispatch<never, undefined, UnknownAction>

/** An operation on the store; `State` names the slices that it reads. */
export type AppThunk<Result = void, State = unknown> = (
  dispatch: AppDispatch,
  getState: () => State,
) => Result
