import {Addresses} from '../../../config/settings'

/** These are English in every language. */
export const payoutTexts = {
  attention: 'Your Stripe account requires attention.\nTap to update.',
  linkBankAccount: 'Link Bank Account',
  linkYourAccount: 'Link Your Account',
  pending: 'Verification pending.\nThis can take several minutes.',
  unableToSync: `Unable to sync with Stripe. Please try again later or contact ${Addresses.support}.`,
}
