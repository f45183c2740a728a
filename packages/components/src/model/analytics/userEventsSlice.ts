import {createSlice, type PayloadAction} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {UserProfileCreated} from '@/model/auth/profiles/userProfilesActions'
import {UserJoinedCommunity} from '@/model/groups/groupsActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {WEEK} from '@/model/time/durations'

/** How often something happened, and when it last did (server time). */
export type MetricCounterRecord = {count?: number; lastTimestamp?: number}
export type Counters = Record<string, MetricCounterRecord>

export type UserEventsState = {
  FIELD_COMMUNITY_IMPRESSION_METRICS: Record<string, Counters>
  FIELD_COMMUNITY_INTERACTION_METRICS: Record<string, Counters>
  FIELD_USER_IMPRESSION_METRICS: Counters
  userImpressionMetricsLoaded: boolean
  userImpressionsByCommunityLoaded: Record<string, true>
  userInteractions: Counters
  userInteractionsByCommunityLoaded: Record<string, true>
  userInteractionsLoaded: boolean
}

type Happened = {event: string; timestamp: number}
type HappenedInCommunity = Happened & {communityId: string}
type LoadedForCommunity = {communityId: string; metrics?: Counters}

const nothingLoaded = {
  userImpressionMetricsLoaded: false,
  userImpressionsByCommunityLoaded: {},
  userInteractionsByCommunityLoaded: {},
  userInteractionsLoaded: false,
}

const initialState: UserEventsState = {
  ...nothingLoaded,
  FIELD_COMMUNITY_IMPRESSION_METRICS: {},
  FIELD_COMMUNITY_INTERACTION_METRICS: {},
  FIELD_USER_IMPRESSION_METRICS: {},
  userInteractions: {},
}

const increment = (counters: Counters, {event, timestamp}: Happened) => {
  const counter = (counters[event] ??= {})
  counter.count = (counter.count ?? 0) + 1
  counter.lastTimestamp = timestamp
}

/** Keeps the higher value of each counter, because the server may send older ones. */
const merge = (counters: Counters, incoming: Counters) => {
  for (const [event, {count = 0, lastTimestamp = 0}] of Object.entries(incoming)) {
    const counter = (counters[event] ??= {})
    counter.count = Math.max(counter.count ?? 0, count)
    counter.lastTimestamp = Math.max(counter.lastTimestamp ?? 0, lastTimestamp)
  }
}

const userEventsSlice = createSlice({
  extraReducers: builder =>
    builder
      .addCase(AppColdStart, state => ({...state, ...nothingLoaded}))
      .addCase(AppReset, () => initialState)
      .addCase(SigningOutAction, () => initialState)
      .addCase(UserJoinedCommunity, (state, {payload}) => {
        const now = Date.now()
        // Events and topics of the last week count as new for a new member.
        const lastWeek = {count: 1, lastTimestamp: now - WEEK}
        merge((state.FIELD_COMMUNITY_IMPRESSION_METRICS[payload.communityId] ??= {}), {
          EventsScreen: lastWeek,
          MembersScreen: {count: 1, lastTimestamp: now},
          TopicsScreen: lastWeek,
        })
      })
      .addCase(UserProfileCreated, state => {
        const seen = {count: 1, lastTimestamp: Date.now()}
        state.FIELD_USER_IMPRESSION_METRICS.WhatsNewScreen = seen
      }),
  initialState,
  name: 'userEvents',
  reducers: {
    CommunityImpressionHappened: (state, {payload}: PayloadAction<HappenedInCommunity>) => {
      if (!payload.communityId || !payload.event) return
      increment((state.FIELD_COMMUNITY_IMPRESSION_METRICS[payload.communityId] ??= {}), payload)
    },
    CommunityImpressionMetricsLoaded: (state, {payload}: PayloadAction<LoadedForCommunity>) => {
      const {communityId, metrics} = payload
      if (!metrics) return
      merge((state.FIELD_COMMUNITY_IMPRESSION_METRICS[communityId] ??= {}), metrics)
      state.userImpressionsByCommunityLoaded[communityId] = true
    },
    CommunityInteractionHappened: (state, {payload}: PayloadAction<HappenedInCommunity>) => {
      if (!payload.communityId || !payload.event) return
      increment((state.FIELD_COMMUNITY_INTERACTION_METRICS[payload.communityId] ??= {}), payload)
    },
    CommunityInteractionMetricsLoaded: (state, {payload}: PayloadAction<LoadedForCommunity>) => {
      const {communityId, metrics} = payload
      if (!metrics) return
      merge((state.FIELD_COMMUNITY_INTERACTION_METRICS[communityId] ??= {}), metrics)
      state.userInteractionsByCommunityLoaded[communityId] = true
    },
    UserImpressionHappened: (state, {payload}: PayloadAction<Happened>) => {
      increment(state.FIELD_USER_IMPRESSION_METRICS, payload)
    },
    UserImpressionMetricsLoaded: (state, {payload}: PayloadAction<Counters>) => {
      merge(state.FIELD_USER_IMPRESSION_METRICS, payload)
      state.userImpressionMetricsLoaded = true
    },
    UserInteractionsLoaded: (state, {payload}: PayloadAction<Counters>) => {
      state.userInteractions = payload
      state.userInteractionsLoaded = true
    },
  },
})

export const {
  CommunityImpressionHappened,
  CommunityImpressionMetricsLoaded,
  CommunityInteractionHappened,
  CommunityInteractionMetricsLoaded,
  UserImpressionHappened,
  UserImpressionMetricsLoaded,
  UserInteractionsLoaded,
} = userEventsSlice.actions
export const UserEventsReducer = userEventsSlice.reducer
