import type {UnknownAction} from '@reduxjs/toolkit'

/** An operation on the store; `State` names the slices that it reads. */
export type AppThunk<Result = void, State = unknown> = (
  dispatch: AppDispatch,
  getState: () => State,
  extra: undefined,
) => Result

type Dispatches = {
  dispatch<Result>(thunk: AppThunk<Result, never>): Result
  dispatch<Action extends UnknownAction>(action: Action): Action
}

/**
 * Dispatches operations whatever slices they read. Written as a method, whose parameters are
 * compared both ways, so that a test's store of few slices serves as well as the app's.
 */
export type AppDispatch = Dispatches['dispatch']
