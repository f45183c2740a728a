import {useContext, useEffect, useMemo} from 'react'
import {Platform, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {SortByFullName} from '@/model/members/memberOrder'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {useRoleDetailsQuery} from '@/model/roles/roleQueries'
import type {RoleDetails, RoleRecord} from '@/model/roles/roleRecords'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenuFlatList} from '@/ui/overlays/menus/ZorviContextualMenuFlatList'
import {RoleHolder} from './RoleHolder'
import {RoleManageButton, type RoleManageButtonProps} from './RoleManageButton'
import {RoleSheetHeader} from './RoleSheetHeader'

type RoleSheetProps = Pick<
  RoleManageButtonProps,
  'onClose' | 'onCopyInvite' | 'onEdit' | 'onLeave'
> & {
  context: string
  onMemberPress: (userId: string) => void
  role: RoleRecord
}

const maxListHeight = Platform.OS === 'web' ? 500 : 600

export function RoleSheet({
  context,
  onClose,
  onCopyInvite,
  onEdit,
  onLeave,
  onMemberPress,
  role,
}: RoleSheetProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {height} = useWindowDimensions()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {data: details} = useRoleDetailsQuery({communityId, roleId: role.id})
  const holders = useRoleHolders(communityId, details)
  const canManage = useSelector(
    (state: RootState) =>
      selectActiveCommunityId(state) === communityId &&
      selectActiveUserIsAdminInCommunityId(state, communityId),
  )
  const {onStartMembership} = useActiveUserPaidMembershipStatus({communityProfile})
  const isMembershipOffered = useIsMembershipOffered(details)
  useEffect(() => {
    logger.logEvent(AnalyticsEvent.Role_Tapped, {context, roleId: role.id, roleName: role.name})
  }, [context, logger, role.id, role.name])

  const memberCount = details?.memberUserIds?.length ?? 0
  return (
    <View>
      <ZorviContextualMenuFlatList
        ListHeaderComponent={
          <RoleSheetHeader
            button={
              canManage && (
                <RoleManageButton
                  context={context}
                  details={details}
                  memberCount={memberCount}
                  onClose={onClose}
                  onCopyInvite={onCopyInvite}
                  onEdit={onEdit}
                  onLeave={onLeave}
                  role={role}
                />
              )
            }
            details={details}
            memberCount={memberCount}
            role={role}
          />
        }
        contentContainerStyle={styles.content}
        data={holders}
        keyExtractor={({id}) => id}
        renderItem={({item}) => (
          <RoleHolder
            canRemove={canManage}
            communityId={communityId}
            member={item}
            onPress={onMemberPress}
            roleId={role.id}
          />
        )}
        style={{flexGrow: 0, maxHeight: Math.min(maxListHeight, 0.8 * height)}}
      />
      {isMembershipOffered && (
        <View style={styles.offer}>
          <HorizontalSeparator size={0} />
          <NewZorviButton
            label={t('groupSettings:joinMembership')}
            onPress={() => {
              onClose()
              onStartMembership('roleDetails')
            }}
            size="large"
          />
        </View>
      )}
    </View>
  )
}

/** Sorted by name. Members that haven't loaded yet are left out. */
const useRoleHolders = (communityId: string, details: RoleDetails | null | undefined) => {
  const members = useGroupMembers(communityId)
  const userIds = details?.memberUserIds
  return useMemo(
    () =>
      (userIds ?? []).flatMap(id => (members[id] ? {...members[id], id} : [])).sort(SortByFullName),
    [members, userIds],
  )
}

/** Whether to offer a membership plan that grants the role to users without it. */
const useIsMembershipOffered = (details: RoleDetails | null | undefined) => {
  const activeUserId = useSelector(selectActiveUserId)
  return (
    !!details?.grantedByMembershipPlans?.length &&
    !details.role?.benefits?.paidMembershipExempt &&
    !details.memberUserIds?.includes(activeUserId)
  )
}

const styles = StyleSheet.create({
  content: {padding: StyleConstants.SPACING},
  offer: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
