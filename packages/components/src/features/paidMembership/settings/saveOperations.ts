/** Each saves the form and, once the back end has it, leaves the screen. */
export type SaveOperations = {
  onDraftSave: () => void
  onLaunchMembership: () => void
  onSaveChanges: () => void
}
