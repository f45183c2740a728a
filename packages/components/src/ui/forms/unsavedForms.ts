import {createHolds} from '@/model/store/holds'

const unsavedForms = createHolds()

/** Marks a form as having unsaved changes while the component is mounted. */
export const useUnsavedFormMark = unsavedForms.useHold

/** Whether any form has unsaved changes, in which case its screen must not be closed automatically. */
export const useHasUnsavedForm = unsavedForms.useIsHeld
export const hasUnsavedForm = unsavedForms.isHeld

/** Subscribes to forms becoming unsaved or saved. */
export const onUnsavedFormChange = unsavedForms.subscribe
