/** What leaders read in English, whatever the language of the app. */
export const englishTexts = {
  chooseAudience: 'Choose an audience',
  emailInvalid: 'Email is invalid.',
  emailRequired: 'Email is required.',
  noAudience: 'None',
  saveFailedBody: 'Please try again or contact Zorvi Support',
  saveFailedTitle: 'Something went wrong!',
  unsaved: {body: '', leave: 'OK', stay: 'Cancel', title: 'Lose unsaved changes?'},
}
