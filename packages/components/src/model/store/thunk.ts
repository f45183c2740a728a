import type {UnknownAction} from '@reduxjs/toolkit'

/** A thunk; `State` contains only the slices that it reads. */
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
 * Dispatches thunks whatever slices they read. Declared as a method, because TypeScript compares
 * method parameters bivariantly: a test's store with few slices is accepted too.
 */
export type AppDispatch = Dispatches['dispatch']
