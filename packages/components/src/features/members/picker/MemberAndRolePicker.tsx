import Plus from 'lucide-react-native/icons/plus'
import {useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type CommunitiesRootState,
  selectHasCommunityMembers,
} from '@/model/groups/communitiesSelectors'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {useSurroundingGroupId} from '@/model/groups/useSurroundingGroupId'
import {SortByFullName} from '@/model/members/memberOrder'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {matchesSearch, NormalizeForSearch} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SearchInput} from '@/ui/inputs/SearchInput'
import {KeyboardStickyView} from '@/ui/keyboard/KeyboardStickyView'
import {NothingFound} from '@/ui/layout/notes/NothingFound'
import {Spacer} from '@/ui/layout/Spacer'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MemberListItemCompact} from '../rows/MemberListItemCompact'
import {MemberRowSkeletons} from '../rows/MemberRowSkeletons'
import type {PickerEntityType} from './MemberAndRolePickerContext'
import {pickerTexts} from './pickerTexts'
import {UserProfileChip} from './UserProfileChip'

type MemberAndRolePickerProps = {
  description?: string
  entityType: PickerEntityType
  /** Members who have been added before; excluded from the results. */
  existingMembers: ReadonlySet<string>
  onSave: (userIds: string[]) => void
}

/** Searches the group's members by name and collects the selected ones. */
export function MemberAndRolePicker({
  description = '',
  entityType,
  existingMembers,
  onSave,
}: MemberAndRolePickerProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const communityId = useSurroundingGroupId()
  const members = useGroupMembers(communityId)
  const areMembersLoaded = useSelector((state: CommunitiesRootState) =>
    selectHasCommunityMembers(state, communityId),
  )
  const [selectedIds, setSelectedIds] = useState<readonly string[]>([])
  const [query, setQuery] = useState('')
  const found = useMemo(() => findByName(members, query), [members, query])
  const results = useMemo(() => {
    const excludedIds = new Set([...existingMembers, ...selectedIds])
    return found.filter(({id}) => id && !excludedIds.has(id))
  }, [selectedIds, existingMembers, found])

  const select = (userId: string) => {
    logger.logEvent(AnalyticsEvent.MemberPicker_Add, {entityType, userId})
    setQuery('')
    setSelectedIds([...selectedIds, userId])
  }
  const deselect = (userId: string) => {
    logger.logEvent(AnalyticsEvent.MemberPicker_Remove, {entityType, userId})
    setSelectedIds(selectedIds.filter(id => id !== userId))
  }
  const save = () => {
    logger.logEvent(AnalyticsEvent.MemberPicker_Save, {entityType})
    onSave([...selectedIds])
    setQuery('')
    setSelectedIds([])
  }

  const explainerKey = pickerTexts[entityType].explainer
  const explainer = explainerKey ? t(explainerKey) : description
  const selected = selectedIds.map(id => ({...members[id], id})).sort(SortByFullName)
  return (
    <View style={styles.picker}>
      <KeyboardAwareList
        ListEmptyComponent={
          query.trim() === '' || found.length > 0 ? undefined : areMembersLoaded ? (
            <NothingFound query={query} />
          ) : (
            <MemberRowSkeletons />
          )
        }
        ListHeaderComponent={
          <View>
            {explainer ? (
              <>
                <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
                  {explainer}
                </ZorviTypography>
                <Spacer />
              </>
            ) : null}
            <View style={styles.selected}>
              <AnimatedRows keyOf={({id}) => id} rows={selected}>
                {({fullName, id, profilePhotoUrl}) => (
                  <UserProfileChip
                    fullName={fullName}
                    onClose={() => deselect(id)}
                    photoUrl={profilePhotoUrl}
                    userId={id}
                  />
                )}
              </AnimatedRows>
            </View>
            <SearchInput
              onChangeText={setQuery}
              opensKeyboard
              placeholder={t('members:searchMembers')}
              returnKeyType="done"
              testID={TestId.MemberRoles_ManageMembers_SearchInput}
              value={query}
            />
            <Spacer />
          </View>
        }
        contentContainerStyle={styles.content}
        data={results}
        keyExtractor={({id = ''}) => id}
        hasBottomBar
        // Keeps the first result and the save button visible above the keyboard.
        keyboardOffset={200}
        keyboardShouldPersistTaps="handled"
        renderItem={({item}) => <FoundMember member={item} onPress={select} />}
      />
      <KeyboardStickyView>
        <NewZorviButton
          label={t('shared:save')}
          onPress={save}
          size="large"
          testID={TestId.MemberRoles_ManageMembers_Save}
        />
      </KeyboardStickyView>
    </View>
  )
}

const findByName = (members: Record<string, CommunityMemberRecord>, query: string) => {
  const normalizedQuery = NormalizeForSearch(query)
  if (!normalizedQuery) return []
  return Object.values(members)
    .filter(({fullName}) => matchesSearch(fullName, normalizedQuery))
    .sort(SortByFullName)
}

type FoundMemberProps = {member: CommunityMemberRecord; onPress: (userId: string) => void}

function FoundMember({member: {fullName, id = '', profilePhotoUrl}, onPress}: FoundMemberProps) {
  return (
    <MemberListItemCompact
      fullName={fullName}
      onPress={() => onPress(id)}
      photoUrl={profilePhotoUrl}
      right={<Plus color={NewPalette.grey[950]} size={16} />}
      testID={TestId.MemberPicker_AddMember}
      userId={id}
    />
  )
}

const styles = StyleSheet.create({
  selected: {flexDirection: 'row', flexWrap: 'wrap'},
  content: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  picker: {flex: 1},
})
