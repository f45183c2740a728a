import {createHolds} from '@/model/store/holds'

const unsavedForms = createHolds()

/** Marks a form as holding something that would be lost. */
export const useUnsavedFormMark = unsavedForms.useHold

/** Whether somewhere a form is unsaved: nothing may take its screen away unasked. */
export const useHasUnsavedForm = unsavedForms.useIsHeld
export const hasUnsavedForm = unsavedForms.isHeld

/** Calls whenever a form becomes unsaved or saved. */
export const onUnsavedFormChange = unsavedForms.subscribe
