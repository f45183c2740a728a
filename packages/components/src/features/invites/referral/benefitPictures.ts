import events from '../../../../assets/referral/events.jpg'
import onboarding from '../../../../assets/referral/onboarding.jpg'
import payments from '../../../../assets/referral/payments.jpg'
import social from '../../../../assets/referral/social.jpg'

/** What groups use the app for, in the order in which it is told. */
export const benefitPictures = [
  {label: 'Welcome everyone', source: onboarding},
  {label: 'Keep talking', source: social},
  {label: 'Events that fill up', source: events},
  {label: 'Money, sorted', source: payments},
]
