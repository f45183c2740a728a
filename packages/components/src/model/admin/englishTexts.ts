/** What leaders read in English, whatever the language of the app. */
export const englishTexts = {
  messageCopied: 'Message copied',
  membershipTurns: {
    canceled: 'Membership canceled',
    eventPayment: 'Event payment',
    paused: 'Membership paused',
    started: 'Membership started',
  },
  searching: 'Searching...',
  unsaved: {body: '', leave: 'OK', stay: 'Cancel', title: 'Lose unsaved changes?'},
}
