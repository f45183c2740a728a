/** What leaders read in English, whatever the language of the app. */
export const englishTexts = {
  chooseAudience: 'Choose an audience',
  emailInvalid: 'Email is invalid.',
  emailRequired: 'Email is required.',
  messageCopied: 'Message copied',
  membershipTurns: {
    canceled: 'Membership canceled',
    eventPayment: 'Event payment',
    paused: 'Membership paused',
    started: 'Membership started',
  },
  noAudience: 'None',
  saveFailedBody: 'Please try again or contact Zorvi Support',
  saveFailedTitle: 'Something went wrong!',
  searching: 'Searching...',
  send: 'Send',
  unsaved: {body: '', leave: 'OK', stay: 'Cancel', title: 'Lose unsaved changes?'},
}
