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
import {Spacer} from '@/ui/layout/Spacer'
import type {FlatList} from '@/ui/lists/FlatList'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {RoleInfo} from '../memberModals'
import {MemberRowSkeletons} from '../rows/MemberRowSkeletons'
import {CurrentUserCard} from './CurrentUserCard'
import {DirectoryRow} from './DirectoryRow'
import {ListFooter} from './ListFooter'
import {listEntries, type MemberEntry, type SectionHeader} from './memberEntries'
import {NominationCard} from './NominationCard'
import {SectionHeaderRow} from './SectionHeaderRow'
import {DirectoryStrips} from './strips/DirectoryStrips'
import {RolesHorizontalScrollList} from './strips/RolesHorizontalScrollList'
import {useAreStripsLoaded} from './strips/useAreStripsLoaded'
import {SyncContactsCard} from './SyncContactsCard'
import {useDirectoryListeners} from './useDirectoryListeners'
import {useDirectorySections} from './useDirectorySections'

/** Rows without a member: the footer and the loading skeleton. */
type EndEntry = {id: string; itemType: 'end'} | {id: string; itemType: 'loading'}
type Entry = EndEntry | MemberEntry | SectionHeader

const getEntryKey = (entry: Entry) =>
  entry.itemType === 'member'
    ? [entry.member.id, entry.section, entry.roleId].filter(Boolean).join(' ')
    : entry.id

/** Groups from this size on show strips of new and recently updated members. */
const minLargeGroupSize = 11

/** Fills a phone's screen. */
const initialRowCount = 12

const end: EndEntry = {id: 'end', itemType: 'end'}

/** The group's member directory: pending requests, new members, members by role, and all members. */
export function AllMembers() {
  const communityId = useSelector(selectActiveCommunityId)
  const isFocused = useIsFocused()
  useDirectoryListeners(communityId)
  useCountVisits('members', communityId, isFocused)
  const list = useRef<FlatList<Entry>>(null)
  useScrollToTop(list)

  const [query, setQuery] = useState('')
  // Keeps typing responsive while thousands of members are searched.
  const search = useDeferredValue(query)
  const changeQuery = (text: string) => {
    // Shows the first results, wherever the list was scrolled to.
    list.current?.scrollToOffset({animated: false, offset: 0})
    setQuery(text)
  }
  const {collapsed, toggle} = useCollapsedSections()
  const {areSectionsLoaded, sections} = useDirectorySections(communityId, search)
  const hasMembers = useSelector((state: RootState) =>
    selectHasCommunityMembers(state, communityId),
  )
  // Renders no rows below content that is still loading: they would move under the user's finger.
  const areStripsLoaded = useAreStripsLoaded(communityId) && hasMembers
  const isListLoaded = hasMembers && areSectionsLoaded && (areStripsLoaded || query !== '')
  const entries = useMemo((): Entry[] => {
    // A list item instead of ListFooterComponent, which would show below the header until the first
    // rows render.
    if (isListLoaded) return [...listEntries(sections, collapsed), end]
    return [{id: areStripsLoaded ? 'loading below strips' : 'loading', itemType: 'loading'}]
  }, [areStripsLoaded, collapsed, isListLoaded, sections])
  const shown = useVisibleRowsFirst(entries, search)
  const roles = useVisibleRoles(communityId)
  const [openRole, setOpenRole] = useState<{isVisible: boolean; role: RoleRecord}>()
  const openProfile = useOpenProfile(communityId)

  const renderEntry = ({item}: {item: Entry}) => {
    if (item.itemType === 'loading') return <MemberRowSkeletons />
    if (item.itemType === 'end') return <ListFooter />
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
            areStripsLoaded={areStripsLoaded}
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
        initialNumToRender={initialRowCount}
        keyExtractor={getEntryKey}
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

/** Renders only the visible rows of a new search at once, and the others in a transition. */
const useVisibleRowsFirst = (entries: Entry[], search: string) => {
  const [completedSearch, setCompletedSearch] = useState(search)
  useEffect(() => startTransition(() => setCompletedSearch(search)), [search])
  return useMemo(
    () => (search === completedSearch ? entries : entries.slice(0, initialRowCount)),
    [entries, search, completedSearch],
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
  areStripsLoaded: boolean
  communityId: string
  onChangeQuery: (query: string) => void
  onPress: (userId: string, memberBucket: string) => void
  query: string
  roles: readonly RoleRecord[]
}

function DirectoryHeader({
  areStripsLoaded,
  communityId,
  onChangeQuery,
  onPress,
  query,
  roles,
}: DirectoryHeaderProps) {
  const {t} = useTranslation()
  const isLargeGroup =
    useSelector(selectActiveCommunityMembers_AllSorted).length >= minLargeGroupSize
  const areRolesLoaded = useCommunityStateQuery({communityId}).data !== undefined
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
            <RolesHorizontalScrollList data={areRolesLoaded ? roles : undefined} />
            <CurrentUserCard onPress={onPress} />
          </View>
          {Platform.OS !== 'web' && <SyncContactsCard />}
          {areStripsLoaded && (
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
