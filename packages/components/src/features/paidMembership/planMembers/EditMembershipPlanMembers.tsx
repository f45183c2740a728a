import {memo, use, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {MemberFacingMembershipTier} from '@/features/payments/plans/MemberFacingMembershipTier'
import {
  selectActiveCommunityId,
  selectCommunityMember,
  selectCommunityMembersForCommunityId,
} from '@/model/groups/communitiesSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {
  selectActiveGroupAllMembershipPlans,
  selectActiveGroupAllMembershipPlanUserIds,
} from '@/model/payments/plans/planSelectors'
import {usePlanHolders} from '@/model/payments/plans/usePlanHolders'
import {selectActiveGroupSubscriptions} from '@/model/payments/stripeSelectors'
import {useGroupMembershipStatuses} from '@/model/payments/useGroupMembershipStatuses'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {TickBox} from '@/ui/choices/TickBox'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MembershipPlanMembersContext} from './MembershipPlanMembersContext'
import {describePlanMember, findByName, listPlanMembers} from './planMembers'

type Item = {heading: string} | {isFuture: boolean; userId: string}

const noUserIds: ReadonlySet<string> = new Set()
const keyOf = (item: Item) =>
  'heading' in item ? item.heading : `${item.isFuture ? 'future-' : ''}${item.userId}`

const useItems = (planId: string, query: string) => {
  const members = useSelector((state: RootState) =>
    selectCommunityMembersForCommunityId(state, selectActiveCommunityId(state)),
  )
  const subscriptions = useSelector(selectActiveGroupSubscriptions)
  const userIds = useSelector(selectActiveGroupAllMembershipPlanUserIds).get(planId) ?? noUserIds
  const lists = listPlanMembers({members, planId, subscriptions, userIds})
  const current = findByName(members, lists.current, query)
  const future = findByName(members, lists.future, query)
  const toItems = (ids: readonly string[], isFuture: boolean) =>
    ids.map(userId => ({isFuture, userId}))
  const items: Item[] = [
    {heading: t('topics:members', {count: current.length})},
    ...toItems(current, false),
    ...(future.length > 0
      ? [{heading: t('planMembers:futureMembers', {count: future.length})}]
      : []),
    ...toItems(future, true),
  ]
  return items
}

/** A plan with its current and future members. Subscribers can be selected, to move them to another plan. */
export function EditMembershipPlanMembers({planId = ''}: {planId?: string}) {
  const dispatch = useAppDispatch()
  const navigation = useZorviNavigation()
  const [query, setQuery] = useState('')
  const [{saveState, selectedUserIds}, setState] = use(MembershipPlanMembersContext)
  const communityId = useSelector(selectActiveCommunityId)
  const plan = useSelector(selectActiveGroupAllMembershipPlans)[planId]
  const isKnown = usePlanHolders()
  // Members who have become inactive since the app started may still pay.
  useEffect(
    () => void dispatch(MembersFirebase.ReloadHiddenMembers(communityId)),
    [communityId, dispatch],
  )
  useGroupMembershipStatuses(communityId)
  const items = useItems(planId, query)

  const toggle = (userId: string) =>
    setState(state => {
      const selectedUserIds = new Set(state.selectedUserIds)
      if (!selectedUserIds.delete(userId)) selectedUserIds.add(userId)
      return {...state, selectedUserIds}
    })
  const openProfile = (userId: string) =>
    navigation.goToUserProfile({contextCommunityId: communityId, userId})
  if (!isKnown) return <LoadingScreen />

  return (
    <KeyboardAwareList
      ListHeaderComponent={
        <View style={styles.header}>
          {planId !== '' && <MemberFacingMembershipTier plan={plan} />}
          <ZorviFilterInput
            label={t('planMembers:findMember')}
            onChangeText={setQuery}
            value={query}
          />
        </View>
      }
      contentContainerStyle={styles.content}
      data={items}
      extraData={selectedUserIds}
      keyExtractor={keyOf}
      // Keeps the first search result above the keyboard.
      keyboardOffset={180}
      keyboardShouldPersistTaps="handled"
      renderItem={({index, item}) =>
        'heading' in item ? (
          <ZorviTypography
            color={NewPalette.grey[500]}
            role="heading"
            style={styles.heading}
            variant="body2-medium"
          >
            {item.heading}
          </ZorviTypography>
        ) : (
          <PlanMemberRow
            hasSelection={selectedUserIds.size > 0}
            isLocked={saveState === 'saving'}
            isSelected={selectedUserIds.has(item.userId)}
            onOpen={openProfile}
            onToggle={toggle}
            planId={planId}
            testID={`member-${index + 1}`}
            userId={item.userId}
          />
        )
      }
    />
  )
}

type PlanMemberRowProps = {
  hasSelection: boolean
  isLocked: boolean
  isSelected: boolean
  onOpen: (userId: string) => void
  onToggle: (userId: string) => void
  planId: string
  testID: string
  userId: string
}

const PlanMemberRow = memo(function PlanMemberRow({
  hasSelection,
  isLocked,
  isSelected,
  onOpen,
  onToggle,
  planId,
  testID,
  userId,
}: PlanMemberRowProps) {
  const {t} = useTranslation()
  const communityId = useSelector(selectActiveCommunityId)
  const member = useSelector((state: RootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const plans = useSelector(selectActiveGroupAllMembershipPlans)
  const status = useGroupMembershipStatuses(communityId)[userId]
  const subscription = useSelector(selectActiveGroupSubscriptions)[userId]
  const canMove = subscription?.priceId === planId
  const subtext = describePlanMember({
    paymentPending: t('payments:paymentPending'),
    planId,
    plans,
    status,
    subscription,
  })
  const toggle = () => {
    if (!isLocked) onToggle(userId)
  }
  const name = member?.fullName ?? ''
  return (
    <MemberListItemCompact
      action={
        canMove && (
          <ChoicePressable
            accessibilityLabel={name}
            disabled={isLocked}
            hitSlop={8}
            isChosen={isSelected}
            onPress={toggle}
            role="checkbox"
          >
            <TickBox disabled={isLocked} isChecked={isSelected} />
          </ChoicePressable>
        )
      }
      avatarSize={60}
      fullName={name}
      membershipStatus={status}
      onPress={() => (hasSelection && canMove ? toggle() : onOpen(userId))}
      photoUrl={member?.profilePhotoUrl}
      subtext={subtext}
      testID={testID}
      userId={userId}
    />
  )
})

const styles = StyleSheet.create({
  content: {
    alignSelf: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingHorizontal: StyleConstants.SPACING,
    width: '100%',
  },
  header: {gap: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  heading: {marginBottom: 8, marginTop: 1.5 * StyleConstants.SPACING},
})
