import events from '../../../../assets/referral/events.jpg'
import onboarding from '../../../../assets/referral/onboarding.jpg'
import payments from '../../../../assets/referral/payments.jpg'
import social from '../../../../assets/referral/social.jpg'
import type {TextKey} from '../../../translations/textKeys'

/** What groups use the app for, in the order in which it is told. */
export const benefitPictures: readonly {label: TextKey; source: typeof events}[] = [
  {label: 'referrals:benefitWelcome', source: onboarding},
  {label: 'referrals:benefitTalk', source: social},
  {label: 'referrals:benefitEvents', source: events},
  {label: 'referrals:benefitMoney', source: payments},
]
