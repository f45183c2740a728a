import Search from 'lucide-react-native/icons/search'
import {useContext, useEffect, useState} from 'react'
import {FlatList, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {ZorviFilterInput} from '../../../ui/inputs/ZorviFilterInput'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {NativeModal} from '../../../ui/overlays/NativeModal'
import {useUserProfile} from '../../../ui/people/useUserProfile'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {CommunityContext} from '../../groups/CommunityContext'
import {
  type CommunitiesRootState,
  selectCommunityMembersForCommunityId,
} from '../../groups/communitiesSelectors'
import {SortByFullName} from '../../members/memberOrder'
import {MembersFirebase} from '../../members/MembersFirebase'
import {UserProfileChip} from '../../members/picker/UserProfileChip'
import {MemberListItemCompact} from '../../members/rows/MemberListItemCompact'
import {NormalizeForSearch} from '../../store/textHelpers'
import {useAppDispatch} from '../../store/useAppDispatch'

type EditEventHostsProps = {
  hostUserIds: readonly string[]
  onChange: (hostUserIds: readonly string[]) => void
}

/** Who runs the event. */
export function EditEventHosts({hostUserIds, onChange}: EditEventHostsProps) {
  const {communityId} = useContext(CommunityContext)
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const hosts = (
    <View style={styles.chips}>
      {hostUserIds.map(userId => (
        <HostChip
          key={userId}
          onClose={() => onChange(hostUserIds.filter(id => id !== userId))}
          userId={userId}
        />
      ))}
    </View>
  )
  return (
    <View style={styles.field}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('events:hosts')}
      </ZorviTypography>
      <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
        {t('events:hostsHelperText')}
      </ZorviTypography>
      {hosts}
      {communityId !== '' && (
        <NewZorviButton
          IconLeft={Search}
          label={t('events:addHosts')}
          mode="outlined"
          onPress={() => setIsOpen(true)}
          size="medium"
          testID="EditEvent_AddHosts"
        />
      )}
      <NativeModal
        closeButton
        onDismiss={() => setIsOpen(false)}
        title={t('events:addHosts')}
        visible={isOpen}
      >
        {isOpen && (
          <Candidates
            communityId={communityId}
            hostUserIds={hostUserIds}
            onAdd={userId => onChange([...hostUserIds, userId])}
          />
        )}
      </NativeModal>
    </View>
  )
}

function HostChip({onClose, userId}: {onClose: () => void; userId: string}) {
  const profile = useUserProfile(userId)
  return <UserProfileChip fullName={profile?.fullName} onClose={onClose} userId={userId} />
}

type CandidatesProps = {
  communityId: string
  hostUserIds: readonly string[]
  onAdd: (userId: string) => void
}

/** The group's members: its leaders and those with a title come first. */
function Candidates({communityId, hostUserIds, onAdd}: CandidatesProps) {
  const dispatch = useAppDispatch()
  const {t} = useTranslation()
  const [filter, setFilter] = useState('')
  const members = useSelector((state: CommunitiesRootState) =>
    selectCommunityMembersForCommunityId(state, communityId),
  )
  useEffect(() => {
    dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
  }, [communityId, dispatch])
  const wanted = NormalizeForSearch(filter)
  const isLeading = (userId: string) => Boolean(members[userId]?.isLead || members[userId]?.title)
  const candidates = Object.keys(members)
    .filter(userId => !hostUserIds.includes(userId))
    .filter(userId => NormalizeForSearch(members[userId]?.fullName ?? '').includes(wanted))
    .sort(
      (one, other) =>
        Number(isLeading(other)) - Number(isLeading(one)) ||
        SortByFullName(members[one], members[other]),
    )
  return (
    <FlatList
      ListHeaderComponent={
        <ZorviFilterInput
          autoFocus
          label={t('events:addHosts')}
          onChangeText={setFilter}
          value={filter}
        />
      }
      contentContainerStyle={styles.list}
      data={candidates}
      keyExtractor={userId => userId}
      keyboardShouldPersistTaps="handled"
      renderItem={({item}) => (
        <MemberListItemCompact
          fullName={members[item]?.fullName}
          onPress={() => {
            setFilter('')
            onAdd(item)
          }}
          testID={`EditEvent_HostCandidate-${item}`}
          userId={item}
        />
      )}
    />
  )
}

const styles = StyleSheet.create({
  chips: {flexDirection: 'row', flexWrap: 'wrap'},
  field: {gap: 8},
  list: {gap: 12, padding: StyleConstants.SPACING},
})
