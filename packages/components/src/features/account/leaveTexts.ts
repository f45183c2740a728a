/** What both profile editors ask before unsaved changes are left. */
export const profileLeaveTexts = {
  body: 'userProfile:unsaveWarningBody',
  leave: 'shared:leave',
  stay: 'shared:stay',
  title: 'userProfile:unsaveWarningTitle',
} as const
