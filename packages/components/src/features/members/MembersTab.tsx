import {useScrollToTop} from '@react-navigation/native'
import {FlashList, type FlashListRef} from '@shopify/flash-list'
import {useEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ZorviFilterInput} from '../../ui/inputs/ZorviFilterInput'
import {NewPalette} from '../../ui/look/palette'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ViewStyles} from '../../ui/look/viewStyles'
import {PureAvatar} from '../../ui/people/PureAvatar'
import {TestId} from '../../ui/testIds/TestId'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {selectActiveCommunityId} from '../groups/communitiesSelectors'
import type {CommunityMemberRecord} from '../groups/communityRecords'
import {ScreenTitle} from '../groups/ScreenTitle'
import {NormalizeForSearch} from '../store/textHelpers'
import {useAppDispatch} from '../store/useAppDispatch'
import {MembersFirebase} from './MembersFirebase'
import {selectActiveCommunityMembers_AllSorted} from './memberSelectors'

/** All members by name. Profiles, roles and requests come with the members area. */
export function MembersTab() {
  const communityId = useSelector(selectActiveCommunityId)
  const dispatch = useAppDispatch()
  const list = useRef<FlashListRef<CommunityMemberRecord>>(null)
  const members = useSelector(selectActiveCommunityMembers_AllSorted)
  const [search, setSearch] = useState('')
  const {t} = useTranslation()
  useScrollToTop(list)

  useEffect(() => {
    if (communityId) void dispatch(MembersFirebase.AttachCommunityMembersListeners(communityId))
  }, [communityId, dispatch])

  const wanted = NormalizeForSearch(search)
  const shown = wanted
    ? members.filter(({fullName}) => NormalizeForSearch(fullName).includes(wanted))
    : members
  return (
    <FlashList
      ListEmptyComponent={wanted ? NobodyFound : null}
      ListHeaderComponent={
        <View style={styles.header}>
          <ScreenTitle screen="members" />
          <ZorviFilterInput
            label={t('members:searchMembers')}
            onChangeText={setSearch}
            testID={TestId.Members_FilterInput}
            value={search}
          />
        </View>
      }
      contentContainerStyle={styles.content}
      data={shown}
      keyboardShouldPersistTaps="handled"
      ref={list}
      renderItem={({item}) => <MemberRow member={item} />}
    />
  )
}

function NobodyFound() {
  const {t} = useTranslation()
  return (
    <ZorviTypography align="center" color={NewPalette.grey[500]} variant="body2-regular">
      {t('memberships:noMembersInThisCategory')}
    </ZorviTypography>
  )
}

function MemberRow({member}: {member: CommunityMemberRecord}) {
  const {t} = useTranslation()
  const subtext = member.hidden ? t('members:inactiveMembers') : member.title
  return (
    <View style={styles.row}>
      <PureAvatar photoUrl={member.profilePhotoUrl} size={48} />
      <View style={styles.texts}>
        <ZorviTypography numberOfLines={1} variant="body1-medium">
          {member.fullName}
        </ZorviTypography>
        {subtext ? (
          <ZorviTypography color={NewPalette.grey[500]} numberOfLines={1} variant="body2-regular">
            {subtext}
          </ZorviTypography>
        ) : null}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  content: {paddingBottom: 2 * StyleConstants.SPACING},
  header: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  row: {
    ...ViewStyles.Row,
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: 8,
  },
  texts: {flex: 1},
})
