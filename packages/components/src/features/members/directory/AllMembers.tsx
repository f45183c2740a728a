import {useIsFocused, useScrollToTop} from '@react-navigation/native'
import {
  startTransition,
  useCallback,
  useDeferredValue,
  useEffect,
  useMemo,
  useRef,
  useState,
} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ScreenTitle} from '@/features/groups/ScreenTitle'
import {useVisibleRoles} from '@/features/roles/useVisibleRoles'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectActiveCommunityId,
  selectHasCommunityMembers,
} from '@/model/groups/communitiesSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useCountVisits} from '@/model/groups/visits/lastVisits'
import {selectActiveCommunityMembers_AllSorted} from '@/model/members/memberSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RoleRecord} from '@/model/roles/roleRecords'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {SearchInput} from '@/ui/inputs/SearchInput'
import {NothingFound} from '@/ui/layout/notes/NothingFound'
import {Spacer} from '@/ui/layout/Spacer'
import type {FlatList} from '@/ui/lists/FlatList'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {RoleInfo} from '../memberWindows'
import {MemberRowSkeletons} from '../rows/MemberRowSkeletons'
import {CurrentUserCard} from './CurrentUserCard'
import {DirectoryRow} from './DirectoryRow'
import {ListFooter} from './ListFooter'
import {listEntries, type MemberEntry, type SectionHeader} from './memberEntries'
import {NominationCard} from './NominationCard'
import {SectionHeaderRow} from './SectionHeaderRow'
import {DirectoryStrips} from './strips/DirectoryStrips'
import {RolesHorizontalScrollList} from './strips/RolesHorizontalScrollList'
import {useAreStripsKnown} from './strips/useAreStripsKnown'
import {SyncContactsCard} from './SyncContactsCard'
import {useDirectoryListeners} from './useDirectoryListeners'
import {useDirectorySections} from './useDirectorySections'

/** What stands after the last member, or in place of all of them. */
type EndEntry =
  | {id: string; itemType: 'end'}
  | {id: string; itemType: 'nothing'}
  | {id: string; itemType: 'waiting'}
type Entry = EndEntry | MemberEntry | SectionHeader

const keyOf = (entry: Entry) =>
  entry.itemType === 'member'
    ? [entry.member.id, entry.section, entry.roleId].filter(Boolean).join(' ')
    : entry.id

/** A group this size needs help to see who is new. */
const largeGroup = 11

/** As many rows as a phone shows at once. */
const inView = 12

const end: EndEntry = {id: 'end', itemType: 'end'}
const nothing: EndEntry = {id: 'nothing', itemType: 'nothing'}

/** The group's directory: who waits for an answer, who is new, who does what, and everybody. */
export function AllMembers() {
  const communityId = useSelector(selectActiveCommunityId)
  const isFocused = useIsFocused()
  useDirectoryListeners(communityId)
  useCountVisits('members', communityId, isFocused)
  const list = useRef<FlatList<Entry>>(null)
  useScrollToTop(list)

  const [query, setQuery] = useState('')
  // Typing goes on while thousands are looked through.
  const search = useDeferredValue(query)
  const changeQuery = (text: string) => {
    // What is found stands right below the field, wherever the list was.
    list.current?.scrollToOffset({animated: false, offset: 0})
    setQuery(text)
  }
  const {collapsed, toggle} = useCollapsedSections()
  const {areSectionsKnown, sections} = useDirectorySections(communityId, search)
  const hasMembers = useSelector((state: RootState) =>
    selectHasCommunityMembers(state, communityId),
  )
  // Nothing is drawn below what is still to come: it would move under a finger.
  const areStripsKnown = useAreStripsKnown(communityId) && hasMembers
  const isListKnown = hasMembers && areSectionsKnown && (areStripsKnown || query !== '')
  const entries = useMemo((): Entry[] => {
    // As a footer it would stand below the header until the first rows are drawn.
    if (isListKnown) {
      const found = listEntries(sections, collapsed)
      return found.length > 0 ? [...found, end] : [nothing, end]
    }
    return [{id: areStripsKnown ? 'waiting below strips' : 'waiting', itemType: 'waiting'}]
  }, [areStripsKnown, collapsed, isListKnown, sections])
  const shown = useFirstInView(entries, search)
  const roles = useVisibleRoles(communityId)
  const [openRole, setOpenRole] = useState<{isVisible: boolean; role: RoleRecord}>()
  const openProfile = useOpenProfile(communityId)

  const renderEntry = ({item}: {item: Entry}) => {
    if (item.itemType === 'waiting') return <MemberRowSkeletons />
    if (item.itemType === 'end') return <ListFooter />
    if (item.itemType === 'nothing') return search !== '' && <NothingFound query={search} />
    if (item.itemType === 'member') {
      return (
        <DirectoryRow
          communityId={communityId}
          entry={item}
          highlightText={search}
          onPress={openProfile}
        />
      )
    }
    const role = item.section === 'role-members' && roles.find(({id}) => id === item.id)
    return (
      <View style={styles.column}>
        <SectionHeaderRow
          header={item}
          isCollapsed={collapsed[item.id] === true}
          onTextPress={role ? () => setOpenRole({isVisible: true, role}) : undefined}
          onToggle={() => toggle(item.id)}
        />
      </View>
    )
  }
  return (
    <>
      <KeyboardAwareList
        ListHeaderComponent={
          <DirectoryHeader
            areStripsKnown={areStripsKnown}
            communityId={communityId}
            onChangeQuery={changeQuery}
            onPress={openProfile}
            query={query}
            roles={roles}
          />
        }
        contentContainerStyle={styles.content}
        data={shown}
        hasBottomBar
        initialNumToRender={inView}
        keyExtractor={keyOf}
        keyboardShouldPersistTaps="handled"
        ref={list}
        renderItem={renderEntry}
        showsVerticalScrollIndicator={Platform.OS === 'web'}
        testID="members-scrollview"
        windowSize={5}
      />
      {openRole && (
        <RoleInfo
          context="allMembersRoleSection"
          key={openRole.role.id}
          onDismiss={() => setOpenRole({...openRole, isVisible: false})}
          role={openRole.role}
          visible={openRole.isVisible}
        />
      )}
    </>
  )
}

/** What a letter finds is drawn as far as it is seen, and the rest after that picture. */
const useFirstInView = (entries: Entry[], search: string) => {
  const [wholeSearch, setWholeSearch] = useState(search)
  useEffect(() => startTransition(() => setWholeSearch(search)), [search])
  return useMemo(
    () => (search === wholeSearch ? entries : entries.slice(0, inView)),
    [entries, search, wholeSearch],
  )
}

const useCollapsedSections = () => {
  const logger = useLoggingService()
  const [collapsed, setCollapsed] = useState<Record<string, boolean>>({inactive: true})
  const toggle = (sectionId: string) => {
    const wasCollapsed = collapsed[sectionId] === true
    logger.logEvent(AnalyticsEvent.MembersList_RoleSectionToggled, {visible: !wasCollapsed})
    setCollapsed({...collapsed, [sectionId]: !wasCollapsed})
  }
  return {collapsed, toggle}
}

const useOpenProfile = (communityId: string) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return useCallback(
    (userId: string, memberBucket: string) => {
      logger.logEvent(AnalyticsEvent.MEMBER_PROFILE_TAPPED, {context: 'members', memberBucket})
      navigation.goToUserProfile({contextCommunityId: communityId, userId})
    },
    [communityId, logger, navigation],
  )
}

type DirectoryHeaderProps = {
  areStripsKnown: boolean
  communityId: string
  onChangeQuery: (query: string) => void
  onPress: (userId: string, memberBucket: string) => void
  query: string
  roles: readonly RoleRecord[]
}

function DirectoryHeader({
  areStripsKnown,
  communityId,
  onChangeQuery,
  onPress,
  query,
  roles,
}: DirectoryHeaderProps) {
  const {t} = useTranslation()
  const isLargeGroup = useSelector(selectActiveCommunityMembers_AllSorted).length >= largeGroup
  const areRolesKnown = useCommunityStateQuery({communityId}).data !== undefined
  return (
    <View style={styles.column}>
      <View style={styles.title}>
        <ScreenTitle screen="members" />
      </View>
      <NominationCard />
      <SearchInput
        containerStyle={styles.search}
        onChangeText={onChangeQuery}
        placeholder={t('members:searchMembers')}
        testID={TestId.Members_FilterInput}
        value={query}
      />
      {query === '' && (
        <>
          <View style={styles.cards}>
            <RolesHorizontalScrollList data={areRolesKnown ? roles : undefined} />
            <CurrentUserCard onPress={onPress} />
          </View>
          {Platform.OS !== 'web' && <SyncContactsCard />}
          {areStripsKnown && (
            <DirectoryStrips communityId={communityId} isLargeGroup={isLargeGroup} />
          )}
          <Spacer />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  cards: {gap: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  column: {alignSelf: 'center', maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
  content: {
    paddingBottom: StyleConstants.MOBILE_BOTTOM_NAV_HEIGHT + 6 * StyleConstants.SPACING,
  },
  search: {marginHorizontal: StyleConstants.SPACING, marginTop: 8},
  title: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
})
