import {createAction} from '@reduxjs/toolkit'

/**
 * Dispatched once per start, after the store is restored: slices reset what must not survive a
 * restart.
 */
export const AppColdStart = createAction('app/ColdStart')

/** Resets the slices that hold data to their initial state. */
export const AppReset = createAction('app/Reset')
