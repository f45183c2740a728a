import {createSharedFlag} from '@/model/store/sharedFlag'

const unsavedForms = createSharedFlag()
const unsavedChanges = createSharedFlag()

/** Marks a form as having unsaved changes while the component is mounted. */
export const useMarkUnsavedForm = (isUnsaved: boolean) => {
  unsavedForms.useSetFlag(isUnsaved)
  unsavedChanges.useSetFlag(isUnsaved)
}

/** Keeps a screen without unsaved changes open like an unsaved form. The user may still reload the page. */
export const useKeepScreenOpen = unsavedForms.useSetFlag

/** Whether the user would lose changes by closing the app. */
export const hasUnsavedChanges = unsavedChanges.isSet

/** Whether any form has unsaved changes, in which case its screen must not be closed automatically. */
export const useHasUnsavedForm = unsavedForms.useIsSet
export const hasUnsavedForm = unsavedForms.isSet

/** Subscribes to forms becoming unsaved or saved. */
export const onUnsavedFormChange = unsavedForms.subscribe
