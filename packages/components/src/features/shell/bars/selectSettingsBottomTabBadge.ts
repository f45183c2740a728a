import {createSelector} from '@reduxjs/toolkit'
import {ActiveCommunityImpressionsSelector} from '@/model/analytics/userEventsSelectors'
import {selectActiveGroupPaidMembershipStatus} from '@/model/payments/stripeSelectors'
import {NewPalette} from '@/ui/look/palette'

const alert = ['!', NewPalette.error.base] as const
const calm = ['', ''] as const

/** Text and colour of what the group tab warns of; both are empty when all is well. */
export const selectSettingsBottomTabBadge = createSelector(
  [selectActiveGroupPaidMembershipStatus, ActiveCommunityImpressionsSelector],
  (status, impressions) => {
    const hasSeenMembership = 'MyPaidMembershipScreen' in impressions
    const isAlert = status === 'past_due' || (status === 'trialing' && !hasSeenMembership)
    return isAlert ? alert : calm
  },
)
