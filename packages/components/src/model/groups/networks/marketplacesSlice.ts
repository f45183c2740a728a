import {createReducer} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppReset} from '@/model/store/appActions'
import {
  CommunityJoinRequestUpdated,
  MarketplaceCommunityLoaded,
  MarketplaceMembershipsUpdated,
  MarketplacesLoaded,
} from '../groupsActions'
import type {MarketplaceCommunityRecord, MarketplaceRecord} from './marketplaceRecords'

type MarketplacesState = {
  activeCommunityJoinRequest: Record<string, unknown> | null
  /** The marketplace through which a group was last loaded. */
  communityToMarketplaceMapping: Record<string, string>
  /** By marketplace, then by group. */
  marketplaceCommunities: Record<string, Record<string, MarketplaceCommunityRecord>>
  marketplaceLastUpdateTimestamp: Record<string, number>
  marketplaceMemberships: Record<string, true>
  marketplaces: Record<string, MarketplaceRecord>
}

const initialState: MarketplacesState = {
  activeCommunityJoinRequest: null,
  communityToMarketplaceMapping: {},
  marketplaceCommunities: {},
  marketplaceLastUpdateTimestamp: {},
  marketplaceMemberships: {},
  marketplaces: {},
}

export const MarketplacesReducer = createReducer(initialState, builder =>
  builder
    .addCase(MarketplacesLoaded, (state, {payload}) => {
      for (const marketplaceId of Object.keys(state.marketplaces)) {
        if (marketplaceId in payload) continue
        delete state.marketplaceLastUpdateTimestamp[marketplaceId]
        delete state.marketplaceMemberships[marketplaceId]
      }
      state.marketplaces = Object.fromEntries(
        Object.entries(payload).map(([marketplaceId, marketplace]) => [
          marketplaceId,
          {...marketplace, marketplaceId},
        ]),
      )
    })
    .addCase(MarketplaceCommunityLoaded, (state, {payload}) => {
      const {community, communityId, marketplaceId} = payload
      const communities = (state.marketplaceCommunities[marketplaceId] ??= {})
      communities[communityId] = {...community, profile: {...community.profile, communityId}}
      state.communityToMarketplaceMapping[communityId] = marketplaceId
      state.marketplaceLastUpdateTimestamp[marketplaceId] = Math.max(
        state.marketplaceLastUpdateTimestamp[marketplaceId] ?? 0,
        community.timestampUpdated ?? 0,
      )
    })
    .addCase(MarketplaceMembershipsUpdated, (state, {payload}) => {
      state.marketplaceMemberships = Object.fromEntries(
        Object.keys(payload).map(marketplaceId => [marketplaceId, true]),
      )
    })
    .addCase(CommunityJoinRequestUpdated, (state, {payload}) => {
      state.activeCommunityJoinRequest = payload
    })
    .addCase(SigningOutAction, state => {
      state.activeCommunityJoinRequest = null
      for (const [marketplaceId, marketplace] of Object.entries(state.marketplaces)) {
        // The access was granted for the email address of the user who signs out.
        if (marketplace.emailVerificationDomain) delete state.marketplaceMemberships[marketplaceId]
      }
    })
    .addCase(AppReset, () => initialState),
)
