/** This screen speaks English in every language; whoever translates it finds all of it here. */
export const MyMembershipTexts = {
  active: 'Active',
  cancel: 'Cancel membership',
  cancelBody: (day: string) =>
    `Your membership will remain active through ${day}, but will not renew after that.`,
  cancelChanges: 'Cancel upcoming changes',
  cancelChangesBody: (next: string, current: string) =>
    `Instead of switching to "${next}", your membership will continue as "${current}".`,
  cancelChangesTitle: 'Cancel changes?',
  canceled: 'Canceled',
  cancelTitle: 'Cancel membership?',
  confirm: 'Confirm',
  currentTier: 'Current Tier',
  endDate: 'End date',
  failed: 'Something went wrong',
  myPayments: 'My payments',
  nextBilling: 'Next billing cycle',
  notNow: 'Not now',
  pastDue: 'Past due',
  pastDueMessage:
    'Oh no! Your payment info expired. Update your payment info to continue your membership.',
  paused:
    'Your membership has either been paused or you have been granted a payment exemption. If you would like to change your membership, please contact your group organizer.',
  restore: 'Restore',
  restoreBody: 'Your membership will be automatically renewed at the end of this billing cycle.',
  restoreRow: 'Restore membership',
  restoreTitle: 'Restore membership?',
  startDate: 'Start date',
  status: 'Status',
  switchingTo: 'Switching to',
  trial: (day: string) =>
    `Your free trial lasts until ${day}. Start your membership before then to continue with the group!`,
  unavailable: 'Your membership information is not available at this time.',
  unknown: 'Unknown',
}
