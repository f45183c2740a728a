import {createAction} from '@reduxjs/toolkit'

/** Dispatched once a run, after the store was restored: slices trim what must not outlive a run. */
export const AppColdStart = createAction('app/ColdStart')

/** Returns the slices that hold data to their first state. */
export const AppReset = createAction('app/Reset')
