/** English in every language. */
export const editorTexts = {
  delayInDays: 'Delay in days',
  discountsBullets: [
    'Reward deserving members with free or discounted events!',
    'Effortlessly manage and organize these discounts using new or existing roles.',
  ],
  discountsIntroduction: ['Use the new ', '“event discount”', ' on roles to...'],
  discountsTitle: 'Reward members with event discounts through roles!',
  duplicateEvent: 'Duplicate Event',
  editEvent: 'Edit Event',
  newEvent: 'New Event',
  onlyPriorityMembers: 'Only priority members can RSVP',
  paidToFree: {
    body: 'It is not possible to convert a paid event to a free event.',
    title: 'Invalid price',
  },
  othersAfterDelay: 'Regular members can RSVP after a delay:',
}
