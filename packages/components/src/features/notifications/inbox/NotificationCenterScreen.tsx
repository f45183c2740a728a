import PartyPopper from 'lucide-react-native/icons/party-popper'
import {use, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useAccountTipCounters} from '@/features/account/accountTips'
import {AddEmailNotification} from '@/features/account/AddEmailNotification'
import {AddPhoneNumberNotification} from '@/features/account/AddPhoneNumberNotification'
import {useVisitCount} from '@/model/analytics/useVisitCount'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import type {Inbox} from '@/model/notifications/inbox/InboxFirebase'
import {useInboxNotificationsQuery} from '@/model/notifications/inbox/useInboxNotificationsQuery'
import {useTranslation} from '@/translations/useTranslation'
import {ContentDimensionsContext} from '@/ui/layout/ContentDimensions'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {useHasFirstFrame} from '@/ui/layout/useHasFirstFrame'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {
  type InboxItem,
  InboxNotificationItem,
  SkeletonInboxNotificationItem,
} from './InboxNotificationItem'

/** Newest first. A notification without a timestamp was just created and counts as the newest. */
const sortInbox = (inbox: Inbox): InboxItem[] =>
  Object.entries(inbox)
    .map(([notificationId, item]) => ({...item, notificationId}))
    .toReversed()
    .toSorted((a, b) => (b.lastModifiedAt ?? Infinity) - (a.lastModifiedAt ?? Infinity) || 0)

export function NotificationCenterScreen() {
  const {bottom} = useSafeAreaInsets()
  return (
    <View style={[styles.screen, {paddingBottom: bottom}]}>
      <NotificationCenter />
    </View>
  )
}

function NotificationCenter() {
  // The back end uses this visit's timestamp to count unseen notifications.
  useVisitCount('NotificationCenterScreen')
  useAccountTipCounters()
  const {matchXs} = use(ContentDimensionsContext)
  const {t} = useTranslation()
  return (
    <ZorviContainer maxWidth={StyleConstants.COLUMN}>
      <MobileHeader left={<BackButton />} title={t('inbox:activity')} underline={matchXs} />
      <InboxList />
    </ZorviContainer>
  )
}

function InboxList() {
  const userId = useSelector(selectActiveUserId)
  const {data, isError, isFetching, refetch} = useInboxNotificationsQuery(userId)
  const items = useMemo(() => sortInbox(data ?? {}), [data])
  const isFrameDrawn = useHasFirstFrame()
  if (items.length > 0) {
    if (!isFrameDrawn) return <SkeletonRows />
    return (
      <FlatList
        ItemSeparatorComponent={Line}
        ListHeaderComponent={AccountTips}
        data={items}
        keyExtractor={({notificationId}) => notificationId}
        renderItem={({index, item}) => (
          <InboxNotificationItem
            inboxNotification={item}
            testID={`${TestId.Inbox_Notification}-${index + 1}`}
          />
        )}
      />
    )
  }
  if (isFetching) {
    return (
      <>
        <SlowLoadingNote />
        <SkeletonRows />
      </>
    )
  }
  if (isError) return <RetryNote onRetry={() => void refetch()} />
  return <EmptyInbox />
}

function AccountTips() {
  const tipProps = {size: 'medium', tipStyle: {borderRadius: 0}} as const
  return (
    <>
      <AddEmailNotification
        {...tipProps}
        userInteractionId="InboxNotification_EmailTipImpression"
      />
      <AddPhoneNumberNotification
        {...tipProps}
        userInteractionId="InboxNotification_PhoneTipImpression"
      />
    </>
  )
}

function EmptyInbox() {
  const {t} = useTranslation()
  return (
    <View style={styles.empty} testID={TestId.Inbox_NoNotifications}>
      <PartyPopper color={NewPalette.fg} size={48} />
      <ZorviTypography align="center">{t('inbox:noNotifications')}</ZorviTypography>
    </View>
  )
}

const SkeletonRows = () =>
  Array.from({length: 5}, (_, index) => (
    <View key={index}>
      {index > 0 && <Line />}
      <SkeletonInboxNotificationItem />
    </View>
  ))

const Line = () => <View style={styles.line} />

const styles = StyleSheet.create({
  empty: {
    alignItems: 'center',
    flex: 1,
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    padding: 2 * StyleConstants.SPACING,
  },
  line: {backgroundColor: NewPalette.grey[200], height: 1},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
