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

/** Groups that the user's contacts are members of. */
export function SocialDiscoveryFeed() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  const userId = useSelector(selectActiveUserId)
  const feed = useDiscoveryFeedQuery({enabled: true, userId})
  // If the contacts prompt appeared above the groups later, it would push them down.
  const isPermissionPending = useContactsPermissions({enabled: true}).isPending
  // The back end finds the groups by the uploaded contacts.
  useContactsQuery({enabled: true, upload: true})
  const [upload, setUpload] = useAtom(ContactsUploadAtom)
  const listStyle = useDiscoveryListStyle()
  const isReadingContacts = useIsFetching({queryKey: ['contacts']}) > 0
  const [isRefreshing, setIsRefreshing] = useState(false)
  const joinedIds = useSelector(selectActiveUserCommunityIds)
  // The feed is cached for a day, and the user may have joined some of its groups since.
  const groups = (feed.data?.groups ?? []).filter(
    ({communityId}) => communityId && !joinedIds.includes(communityId),
  )

  const refresh = async () => {
    setIsRefreshing(true)
    await feed.refetch()
    setIsRefreshing(false)
  }

  const isLoading = isLoadingOrPaused(feed) || isReadingContacts || upload === 'running'
  if (isPermissionPending || (groups.length === 0 && isLoading)) {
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
      refreshing={isRefreshing}
      renderItem={renderGroup}
      showsVerticalScrollIndicator={false}
    />
  )
}

/** Shown to users who share no contacts, or whose contacts aren't in any group. */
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
