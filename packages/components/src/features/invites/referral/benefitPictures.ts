import events from '@/assets/referral/events.jpg'
import eventsJapanese from '@/assets/referral/eventsJapanese.jpg'
import onboarding from '@/assets/referral/onboarding.jpg'
import onboardingJapanese from '@/assets/referral/onboardingJapanese.jpg'
import payments from '@/assets/referral/payments.jpg'
import paymentsJapanese from '@/assets/referral/paymentsJapanese.jpg'
import social from '@/assets/referral/social.jpg'
import socialJapanese from '@/assets/referral/socialJapanese.jpg'
import summary from '@/assets/referral/summary.jpg'
import summaryJapanese from '@/assets/referral/summaryJapanese.jpg'
import {isJapanese} from '@/translations/isJapanese'
import type {TextKey} from '@/translations/textKeys'

type BenefitPicture = {label: TextKey; source: typeof events}

/** Pictures of the app's benefits. They contain text, so each exists in both languages. */
export const listBenefitPictures = (): readonly BenefitPicture[] => [
  {
    label: 'referrals:benefitWelcome',
    source: isJapanese() ? onboardingJapanese : onboarding,
  },
  {label: 'referrals:benefitTalk', source: isJapanese() ? socialJapanese : social},
  {label: 'referrals:benefitEvents', source: isJapanese() ? eventsJapanese : events},
  {label: 'referrals:benefitMoney', source: isJapanese() ? paymentsJapanese : payments},
]

/** One picture with all benefits. */
export const findBenefitSummary = () => (isJapanese() ? summaryJapanese : summary)
