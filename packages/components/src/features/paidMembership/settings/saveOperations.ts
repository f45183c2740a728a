/** Each saves the form, and closes the screen if that succeeds. */
export type SaveOperations = {
  onDraftSave: () => void
  onLaunchMembership: () => void
  onSaveChanges: () => void
}
