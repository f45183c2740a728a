/*
 * Turns the membership status in the active group and the user's recorded impressions there into a
 * warning or none.
 */
import {createSelector} from '@reduxjs/toolkit'
import {ActiveCommunityImpressionsSelector} from '@/model/analytics/userEventsSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {type PaymentsRootState, selectUserMembershipStatus} from '@/model/payments/stripeSelectors'
import {NewPalette} from '@/ui/look/palette'

/**
 * Constant pairs keep the same reference between runs, so subscribers don't render again for an
 * equal result.
 */
const alert = ['!', NewPalette.error.base] as const
const noBadge = ['', ''] as const

/** The text and colour of the group tab's warning badge; both are empty if there is no warning. */
export const selectSettingsBottomTabBadge = createSelector(
  [
    (state: PaymentsRootState) =>
      selectUserMembershipStatus(state, selectActiveCommunityId(state))?.status,
    ActiveCommunityImpressionsSelector,
  ],
  (status, impressions) => {
    const hasSeenMembership = 'MyPaidMembershipScreen' in impressions
    // A past due payment warns regardless of impressions; a trial warns only until the membership
    // screen has been seen.
    const isAlert = status === 'past_due' || (status === 'trialing' && !hasSeenMembership)
    return isAlert ? alert : noBadge
  },
)
