import {useCallback, useContext, useEffect, useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {
  AggregationPeriodContext,
  AggregationPeriodContextProvider,
} from '@/features/payments/AggregationPeriodContext'
import {AggregationPeriod} from '@/model/admin/metrics/aggregationPeriods'
import type {GroupMetricEvent} from '@/model/admin/metrics/GroupMetricEvent'
import {selectActiveCommunityId, selectCommunityAlumni} from '@/model/groups/communitiesSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {sortByName} from '@/translations/nameOrder'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {Spacer} from '@/ui/layout/Spacer'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AggregationPeriodPicker} from './AggregationPeriodPicker'
import {MetricCard} from './MetricCard'
import type {PaidMemberMetrics} from './payingMembers'
import {listRecentActivity} from './recentActivity'
import {RecentActivityRow} from './RecentActivityRow'
import {useGroupMetricData} from './useGroupMetricData'
import {usePaidMemberMetrics} from './usePaidMemberMetrics'

/** The category of members that the list shows. */
export enum PaidMembersListSelection {
  CHURNED = 0,
  NEW = 1,
  NONE = 2,
  RETAINED = 3,
  RETURNED = 4,
  TOTAL = 5,
}
type MemberCategory = Exclude<PaidMembersListSelection, PaidMembersListSelection.NONE>

type MemberList = {
  color: string
  description: TextKey
  label: TextKey
  pick: (metrics: PaidMemberMetrics) => readonly string[]
  title: TextKey
}
const {error, fg, grey, primary} = NewPalette
const lists: Record<MemberCategory, MemberList> = {
  [PaidMembersListSelection.CHURNED]: {
    color: error.base,
    description: 'adminMetrics:lostPayingMembersDescription',
    label: 'adminMetrics:lost',
    pick: metrics => metrics.churnedUserIds,
    title: 'adminMetrics:lostPayingMembers',
  },
  [PaidMembersListSelection.NEW]: {
    color: primary.base,
    description: 'adminMetrics:newPayingMembersDescription',
    label: 'shared:new',
    pick: metrics => metrics.newUserIds,
    title: 'adminMetrics:newPayingMembers',
  },
  [PaidMembersListSelection.RETAINED]: {
    color: grey[500],
    description: 'adminMetrics:retainedPayingMembersDescription',
    label: 'adminMetrics:retained',
    pick: metrics => metrics.retainedUserIds,
    title: 'adminMetrics:retainedPayingMembers',
  },
  [PaidMembersListSelection.RETURNED]: {
    color: grey[500],
    description: 'adminMetrics:returnedPayingMembersDescription',
    label: 'adminMetrics:returned',
    pick: metrics => metrics.returnedUserIds,
    title: 'adminMetrics:returnedPayingMembers',
  },
  [PaidMembersListSelection.TOTAL]: {
    color: fg,
    description: 'adminMetrics:allPayingMembersDescription',
    label: 'adminMetrics:totalPaying',
    pick: metrics => metrics.allPayingUserIds,
    title: 'adminMetrics:allPayingMembers',
  },
}
const smallCards = [
  PaidMembersListSelection.RETAINED,
  PaidMembersListSelection.RETURNED,
  PaidMembersListSelection.NEW,
  PaidMembersListSelection.CHURNED,
] as const

export function PaidMembersDashboardScreen() {
  const {t} = useTranslation()
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton testID="paid-members-back-button" />}
        title={t('adminMetrics:payingMembers')}
      />
      <PaidMembersDashboard />
    </View>
  )
}

export function PaidMembersDashboard() {
  return (
    <AggregationPeriodContextProvider initialPeriod={AggregationPeriod.PAST_28_DAYS}>
      <PaidMembersDashboardInternal />
    </AggregationPeriodContextProvider>
  )
}

/** Reads names from the records of members and former members, because user profiles load one by one. */
const useGetMemberName = () => {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  useEffect(() => {
    void dispatch(MembersFirebase.LoadCommunityAlumni(communityId))
  }, [communityId, dispatch])
  const members = useGroupMembers(communityId)
  const alumni = useSelector(selectCommunityAlumni)[communityId]
  return useCallback(
    (userId: string) => members[userId]?.fullName || alumni?.[userId]?.fullName || '',
    [alumni, members],
  )
}

/** A user id or a metric event. */
type Row = GroupMetricEvent | string

function PaidMembersDashboardInternal() {
  const communityId = useSelector(selectActiveCommunityId)
  const navigation = useZorviNavigation()
  const [period] = useContext(AggregationPeriodContext)
  const {periodEnd, periodStart} = period
  const {areLoaded, events, payments} = useGroupMetricData()
  const metrics = usePaidMemberMetrics({...period, events, groupPayments: payments})
  const [selection, setSelection] = useState(PaidMembersListSelection.NONE)
  const getName = useGetMemberName()
  const {t} = useTranslation()
  const chosen = selection === PaidMembersListSelection.NONE ? null : lists[selection]
  const rows = useMemo(
    (): Row[] =>
      chosen
        ? sortByName(chosen.pick(metrics), getName)
        : listRecentActivity(events, payments, {periodEnd, periodStart}),
    [chosen, events, metrics, getName, payments, periodEnd, periodStart],
  )

  const renderCard = (list: MemberCategory, fontSize: number) => {
    const {color, label, pick} = lists[list]
    return (
      <MetricCard
        color={color}
        count={areLoaded ? pick(metrics).length : null}
        fontSize={fontSize}
        key={list}
        label={t(label)}
        onPress={() => setSelection(list === selection ? PaidMembersListSelection.NONE : list)}
        selected={list === selection}
      />
    )
  }
  const header = (
    <View style={styles.header}>
      <AggregationPeriodPicker />
      <View style={styles.cards}>{renderCard(PaidMembersListSelection.TOTAL, 20)}</View>
      <View style={styles.cards}>{smallCards.map(list => renderCard(list, 14))}</View>
      <Spacer size={8} />
      <View>
        <ZorviTypography role="heading" variant="body1-semibold">
          {t(chosen?.title ?? 'adminMetrics:recentActivity').toUpperCase()}
        </ZorviTypography>
        {chosen && (
          <ZorviTypography color={grey[950]} variant="body2-regular">
            {t(chosen.description)}
          </ZorviTypography>
        )}
      </View>
    </View>
  )
  return (
    <FlatList
      ListFooterComponent={<Spacer size={100} />}
      ListHeaderComponent={header}
      contentContainerStyle={styles.content}
      data={rows}
      keyExtractor={row => (typeof row === 'string' ? row : (row.id ?? ''))}
      renderItem={({item: row}) =>
        typeof row === 'string' ? (
          <MemberListItemCompact
            fetchUserProfile
            fullName={getName(row)}
            onPress={() =>
              navigation.goToUserProfile({contextCommunityId: communityId, userId: row})
            }
            userId={row}
          />
        ) : (
          <RecentActivityRow event={row} />
        )
      }
    />
  )
}

const styles = StyleSheet.create({
  cards: {flexDirection: 'row', gap: 8},
  content: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingHorizontal: StyleConstants.SPACING,
    width: '100%',
  },
  header: {gap: StyleConstants.SPACING, paddingVertical: StyleConstants.SPACING},
})
