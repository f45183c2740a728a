/** Texts for leaving either profile editor with unsaved changes. */
export const profileLeaveTexts = {
  body: 'userProfile:unsaveWarningBody',
  leave: 'shared:leave',
  stay: 'shared:stay',
  title: 'userProfile:unsaveWarningTitle',
} as const
