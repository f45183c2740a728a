import {useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Hosts} from '@/config/settings'
import {useGroupSearchState} from '@/features/joining/discovery/useGroupSearchState'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {
  type CommunitiesRootState,
  selectCommunityCollabSettings,
  selectJoinedCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {useDiscoveryFeedQuery} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import {isInactiveProfile} from '@/model/groups/leaving/isInactiveProfile'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {openShareSheet} from '@/model/invites/shareSheet'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Squircle} from '@/ui/cards/Squircle'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {suggestCollabs} from './collabSuggestions'

/** Invites groups that aren't on the app yet to co-host. */
const inviteLink = `https://link.${Hosts.link}/collaborate`

type EditEventCollaboratorsModalProps = {
  /** The event's own group; empty for a personal event. */
  communityId: string
  onAdd: (communityId: string) => void
  onDismiss: () => void
  selected: readonly string[]
  visible: boolean
}

/** Searches for groups to invite as co-hosts. */
export function EditEventCollaboratorsModal(props: EditEventCollaboratorsModalProps) {
  const {onDismiss, visible} = props
  const {t} = useTranslation()
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t('events:requestOtherGroups')}
      visible={visible}
    >
      {visible && <Picker {...props} />}
    </NativeModal>
  )
}

type Row =
  | {communityId: string; kind: 'group'; name?: string}
  | {kind: 'heading'; text: string}
  | {kind: 'invitation'}
  | {kind: 'nothing'; text: string}

const useSuggestions = (communityId: string, taken: readonly string[]) => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  const previous = useSelector(
    (state: CommunitiesRootState) => selectCommunityCollabSettings(state)[communityId],
  )
  const joined = useSelector(selectJoinedCommunityProfiles)
  const joinedIds = useSelector(selectActiveUserCommunityIds)
  const {data: feed} = useDiscoveryFeedQuery({enabled: true, userId})
  useEffect(() => {
    if (communityId) dispatch(CommunityFirebase.EventCollabSettingsListener(communityId))
  }, [communityId, dispatch])
  return suggestCollabs({
    connected: feed?.groups?.map(group => group.communityId) ?? [],
    previous: Object.keys(previous ?? {}),
    taken,
    // Profiles are sorted by name. The ids add groups whose profile hasn't loaded yet.
    yours: [...joined.map(profile => profile?.communityId ?? ''), ...joinedIds],
  })
}

function Picker({communityId, onAdd, onDismiss, selected}: EditEventCollaboratorsModalProps) {
  const {t} = useTranslation()
  const [text, setText] = useState('')
  const taken = [communityId, ...selected]
  const suggestions = useSuggestions(communityId, taken)
  const {searchResults} = useGroupSearchState({
    context: 'groupDiscovery',
    enabled: true,
    filterText: text,
  })
  const found = searchResults?.filter(group => !taken.includes(group.communityId))

  const listRows = (): Row[] => {
    if (!found) {
      return suggestions.flatMap(({communityIds, titleKey}) => [
        {kind: 'heading' as const, text: t(titleKey)},
        ...communityIds.map(id => ({communityId: id, kind: 'group' as const})),
      ])
    }
    if (found.length === 0) {
      return [{kind: 'nothing', text: t('events:noMatchedName', {name: text})}]
    }
    return [
      {kind: 'heading', text: t('events:basedOnSearch')},
      ...found.map(group => ({
        communityId: group.communityId,
        kind: 'group' as const,
        name: group.communityName,
      })),
    ]
  }
  const rows: Row[] = [
    ...listRows(),
    {kind: 'heading', text: t('invites:inviteGroup')},
    {kind: 'invitation'},
  ]

  const renderRow = ({item}: {item: Row}) => {
    switch (item.kind) {
      case 'group':
        return (
          <CommunityListItem
            communityId={item.communityId}
            name={item.name}
            onPress={() => {
              onAdd(item.communityId)
              onDismiss()
            }}
          />
        )
      case 'heading':
        return (
          <ZorviTypography role="heading" style={styles.heading} variant="body1-semibold">
            {item.text}
          </ZorviTypography>
        )
      case 'invitation':
        return <InviteLink />
      case 'nothing':
        return <ZorviTypography align="center">{item.text}</ZorviTypography>
    }
  }
  return (
    <>
      <View style={styles.filter}>
        <ZorviFilterInput
          autoFocus
          label={t('events:searchGroups')}
          onChangeText={setText}
          testID="EditEvent_CollabFilter"
          value={text}
        />
      </View>
      <KeyboardAwareList
        contentContainerStyle={styles.list}
        data={rows}
        initialNumToRender={20}
        keyExtractor={item =>
          item.kind === 'group' ? item.communityId : `${item.kind} ${'text' in item && item.text}`
        }
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        renderItem={renderRow}
        showsVerticalScrollIndicator={false}
      />
    </>
  )
}

type CommunityListItemProps = {communityId: string; name?: string; onPress: () => void}

function CommunityListItem({communityId, name, onPress}: CommunityListItemProps) {
  const profile = useCommunityProfile(communityId)
  const {t} = useTranslation()
  const shownName = profile?.communityName || name || ''
  // Suggested groups may have become inactive since the last event together.
  const isInactive = isInactiveProfile(profile ?? {})
  return (
    <FadingPressable
      accessibilityLabel={shownName}
      disabled={isInactive}
      onPress={onPress}
      role="button"
      style={styles.group}
      testID={`${TestId.EditEvent_SelectCollab}-${communityId}`}
    >
      <Squircle imageUri={profile?.iconUrl} label={shownName} />
      <ZorviTypography numberOfLines={1} style={styles.name}>
        {shownName}
      </ZorviTypography>
      {isInactive && (
        <ZorviTypography color={NewPalette.grey[950]} variant="caption-regular">
          {t('groupDiscovery:currentlyResting')}
        </ZorviTypography>
      )}
    </FadingPressable>
  )
}

function InviteLink() {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const share = async () => {
    const {outcome} = await openShareSheet(inviteLink).catch(() => ({outcome: 'failed'}))
    if (outcome === 'failed') {
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
      return
    }
    if (outcome === 'dismissed') return
    logger.logEvent(AnalyticsEvent.Events_Edit_CollabInviteLinkCopied)
    if (outcome === 'copied') showSnackbar({text: t('invites:inviteLinkCopied')})
  }
  return (
    <View style={styles.invitation}>
      <FadingPressable onPress={() => void share()} role="button" style={styles.link}>
        <ZorviTypography numberOfLines={1}>{inviteLink}</ZorviTypography>
      </FadingPressable>
      <NewZorviButton
        label={t('shared:share')}
        mode="text"
        onPress={() => void share()}
        size="small"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  filter: {padding: StyleConstants.SPACING, paddingBottom: 0},
  group: {alignItems: 'center', flexDirection: 'row', gap: 12, height: 48},
  heading: {marginTop: StyleConstants.SPACING / 2},
  invitation: {alignItems: 'center', flexDirection: 'row', gap: 8},
  link: {
    backgroundColor: NewPalette.grey[100],
    borderRadius: StyleConstants.ROUNDNESS,
    flex: 1,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  list: {gap: 8, padding: StyleConstants.SPACING},
  name: {flex: 1},
})
