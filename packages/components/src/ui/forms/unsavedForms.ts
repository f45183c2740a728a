import {createSharedFlag} from '@/model/store/sharedFlag'

const unsavedForms = createSharedFlag()

/** Marks a form as having unsaved changes while the component is mounted. */
export const useMarkUnsavedForm = unsavedForms.useSetFlag

/** Whether any form has unsaved changes, in which case its screen must not be closed automatically. */
export const useHasUnsavedForm = unsavedForms.useIsSet
export const hasUnsavedForm = unsavedForms.isSet

/** Subscribes to forms becoming unsaved or saved. */
export const onUnsavedFormChange = unsavedForms.subscribe
