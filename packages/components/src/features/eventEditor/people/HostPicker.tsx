import {useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {UserProfileChip} from '@/features/members/picker/UserProfileChip'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  type CommunitiesRootState,
  selectCommunityMembersForCommunityId,
  selectHasCommunityMembers,
} from '@/model/groups/communitiesSelectors'
import {useMyContactsByNameQuery} from '@/model/invites/contacts/useMyContactsByNameQuery'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {NothingFound} from '@/ui/layout/notes/NothingFound'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {orderHostCandidates} from './orderHostCandidates'

type Candidate = {fullName?: string; userId: string}

type HostPickerProps = {
  /** Empty for a personal event. */
  communityId: string
  hostUserIds: readonly string[]
  onAdd: (userId: string) => void
  onRemove: (userId: string) => void
}

/** Searches the group's members; for a personal event, the user's contacts. */
export function HostPicker({communityId, ...props}: HostPickerProps) {
  return communityId ? (
    <MemberPicker {...props} communityId={communityId} />
  ) : (
    <ContactPicker {...props} />
  )
}

type PickerProps = Omit<HostPickerProps, 'communityId'>

export const useEventHostCandidateUserIds = (communityId: string) => {
  const members = useSelector((state: CommunitiesRootState) =>
    selectCommunityMembersForCommunityId(state, communityId),
  )
  return useMemo(() => orderHostCandidates(members), [members])
}

function MemberPicker({communityId, ...props}: HostPickerProps) {
  const [filter, setFilter] = useState('')
  const members = useGroupMembers(communityId)
  const areMembersLoaded = useSelector((state: CommunitiesRootState) =>
    selectHasCommunityMembers(state, communityId),
  )
  const userIds = useEventHostCandidateUserIds(communityId)
  const normalizedFilter = NormalizeForSearch(filter)
  const found = userIds
    .map(userId => ({fullName: members[userId]?.fullName, userId}))
    .filter(({fullName}) => matchesSearch(fullName, normalizedFilter))
  return (
    <PureHostPicker
      {...props}
      candidates={found}
      filter={filter}
      isLoading={!areMembersLoaded}
      hasNoResults={areMembersLoaded && found.length === 0}
      onFilter={setFilter}
    />
  )
}

/** Suggests only the user until they type a name. */
function ContactPicker(props: PickerProps) {
  const userId = useSelector(selectActiveUserId)
  const [filter, setFilter] = useState('')
  const {data, isFetching} = useMyContactsByNameQuery({context: 'hosts', query: filter})
  const found = (data?.users ?? []).flatMap(user =>
    user.userId ? {fullName: user.fullName, userId: user.userId} : [],
  )
  return (
    <PureHostPicker
      {...props}
      candidates={filter ? found : [{userId}]}
      filter={filter}
      isLoading={isFetching}
      hasNoResults={data?.query === filter && found.length === 0}
      onFilter={setFilter}
    />
  )
}

type PureHostPickerProps = PickerProps & {
  candidates: readonly Candidate[]
  filter: string
  isLoading?: boolean
  /** The search has finished without results. */
  hasNoResults: boolean
  onFilter: (filter: string) => void
}

function PureHostPicker(props: PureHostPickerProps) {
  const {candidates, filter, hostUserIds, isLoading, hasNoResults, onAdd, onFilter, onRemove} =
    props
  const {t} = useTranslation()
  return (
    <KeyboardAwareList
      ListEmptyComponent={
        filter !== '' && hasNoResults ? <NothingFound query={filter} /> : undefined
      }
      ListHeaderComponent={
        <View style={styles.head}>
          {hostUserIds.length > 0 && (
            <View style={styles.chips}>
              <AnimatedRows keyOf={userId => userId} rows={hostUserIds}>
                {userId => <HostChip onClose={() => onRemove(userId)} userId={userId} />}
              </AnimatedRows>
            </View>
          )}
          <ZorviFilterInput
            autoFocus
            label={t('events:addHosts')}
            loading={isLoading}
            onChangeText={onFilter}
            testID="EditEvent_HostFilter"
            value={filter}
          />
        </View>
      }
      contentContainerStyle={styles.list}
      data={candidates.filter(({userId}) => !hostUserIds.includes(userId))}
      keyExtractor={({userId}) => userId}
      keyboardDismissMode="on-drag"
      keyboardShouldPersistTaps="handled"
      renderItem={({item: {fullName, userId}}) => (
        <MemberListItemCompact
          fetchUserProfile={!fullName}
          fullName={fullName}
          onPress={() => {
            onFilter('')
            onAdd(userId)
          }}
          testID={`EditEvent_HostCandidate-${userId}`}
          userId={userId}
        />
      )}
    />
  )
}

function HostChip({onClose, userId}: {onClose: () => void; userId: string}) {
  const profile = useUserProfile(userId)
  return <UserProfileChip fullName={profile?.fullName} onClose={onClose} userId={userId} />
}

const styles = StyleSheet.create({
  chips: {flexDirection: 'row', flexWrap: 'wrap'},
  head: {gap: 8},
  list: {gap: 12, padding: StyleConstants.SPACING},
})
