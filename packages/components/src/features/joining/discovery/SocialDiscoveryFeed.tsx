import {useIsFetching} from '@tanstack/react-query'
import {useAtom} from 'jotai'
import {useState} from 'react'
import {Keyboard, ScrollView, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {isLoadingOrPaused} from '@/model/data/calls/queryStatus'
import {
  type DiscoveryFeedGroup,
  useDiscoveryFeedQuery,
} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useContactsQuery} from '@/model/invites/contacts/useContactsQuery'
import {ContactsUploadAtom} from '@/model/invites/contacts/useUploadContacts'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {FlatList} from '@/ui/lists/FlatList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ContactsPrompt} from './ContactsPrompt'
import {PureDiscoveryGroupCard, SkeletonGroupCards} from './DiscoveryGroupCard'
import {DiscoveryStyles, useDiscoveryListStyle} from './DiscoveryStyles'
import {SampleGroups} from './SampleGroups'

/** Groups where the person would meet somebody they know. */
export function SocialDiscoveryFeed() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const userId = useSelector(selectActiveUserId)
  const feed = useDiscoveryFeedQuery({enabled: true, userId})
  // The question about them stands above the groups: it would push them down.
  const isQuestionOpen = useContactsPermissions({enabled: true}).isPending
  // The back end finds the groups by whom the person knows.
  useContactsQuery({enabled: true, upload: true})
  const [upload, setUpload] = useAtom(ContactsUploadAtom)
  const listStyle = useDiscoveryListStyle()
  const isReadingContacts = useIsFetching({queryKey: ['contacts']}) > 0
  const [isPulled, setIsPulled] = useState(false)
  const joinedIds = useSelector(selectActiveUserCommunityIds)
  // The answer is kept for a day: some may have become the person's own.
  const groups = (feed.data?.groups ?? []).filter(
    ({communityId}) => communityId && !joinedIds.includes(communityId),
  )

  const refresh = async () => {
    setIsPulled(true)
    await feed.refetch()
    setIsPulled(false)
  }

  const isWaiting = isLoadingOrPaused(feed) || isReadingContacts || upload === 'running'
  if (isQuestionOpen || (groups.length === 0 && isWaiting)) {
    return (
      <View style={DiscoveryStyles.list}>
        <SkeletonGroupCards />
      </View>
    )
  }
  if (groups.length === 0 && upload === 'failed') {
    return <RetryNote onRetry={() => setUpload('due')} />
  }
  if (groups.length === 0) return <NoFriendsYet />
  const renderGroup = ({item}: {item: DiscoveryFeedGroup}) => (
    <View style={DiscoveryStyles.row} testID={`group-card-${item.communityId}`}>
      <PureDiscoveryGroupCard
        communityId={item.communityId}
        communityProfile={item}
        contacts={item.contactsInGroup}
        onPress={navigation.goToGroupPage}
      />
    </View>
  )
  return (
    <FlatList
      ListHeaderComponent={
        <>
          <ContactsPrompt />
          <View style={DiscoveryStyles.headerContainer}>
            <ZorviTypography role="heading" style={DiscoveryStyles.headerText}>
              {t('groupDiscovery:groupsConnectedTo')}
            </ZorviTypography>
          </View>
        </>
      }
      contentContainerStyle={listStyle}
      data={groups}
      keyExtractor={({communityId}) => communityId}
      onRefresh={refresh}
      onScrollBeginDrag={Keyboard.dismiss}
      refreshing={isPulled}
      renderItem={renderGroup}
      showsVerticalScrollIndicator={false}
    />
  )
}

/** For whoever shares no contacts, or knows nobody here. */
function NoFriendsYet() {
  const {t} = useTranslation()
  return (
    <ScrollView contentContainerStyle={[useDiscoveryListStyle(), styles.cards]}>
      <ContactsPrompt />
      <ZorviCard hideShadow style={styles.card}>
        <SampleGroups />
        <ZorviTypography role="heading" style={TextStyles.h6}>
          {t('groupDiscovery:aGroupForEveryone')}
        </ZorviTypography>
        <ZorviTypography>{t('groupDiscovery:callToAction')}</ZorviTypography>
      </ZorviCard>
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  card: {gap: 8, padding: StyleConstants.SPACING},
  cards: {gap: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING / 2},
})
