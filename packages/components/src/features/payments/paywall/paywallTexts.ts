import {PaywallAction} from './paywallDecision'

/** The sheet speaks English in every language; whoever translates it finds all of it here. */
export const PaywallTexts = {
  almostThere: 'You’re almost there!',
  back: 'Back',
  billedAtOnce: 'Upon confirming, your card will be charged for the above amount.',
  billedEachCycle:
    'Upon confirming, your card will be charged automatically every billing cycle. Charges are non-refundable, and you can cancel at any time.',
  billingStart: (day: string) => `Billing does not start until ${day}. `,
  changeMembership: 'Change membership',
  close: 'Close',
  finish: {
    [PaywallAction.CHANGE_SUBSCRIPTION_PRICE]: 'Confirm change',
    [PaywallAction.FREE_TO_PAID]: 'Upgrade',
    [PaywallAction.NONE]: 'No change',
    [PaywallAction.REQUEST_APPROVAL]: 'Request approval',
    [PaywallAction.START_SUBSCRIPTION]: 'Purchase',
    [PaywallAction.UPGRADE_SUBSCRIPTION]: 'Upgrade',
  },
  joinNow: 'Join now',
  newSupportLevel: 'New support level',
  next: 'Next',
  notified: 'A group admin has been notified of your request.',
  oldSupportLevel: 'Old support level',
  paymentMethod: 'Payment Method',
  plans: 'Membership plans',
  startMembership: 'Start membership',
  thanks: 'Thank you for becoming a member!',
  upgrade:
    'Your upgrade will be immediate, and you’ll be charged the prorated difference between the two membership plan.',
}
