import {useContext, useEffect, useEffectEvent, useMemo, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useContactsQuery} from '@/model/invites/contacts/useContactsQuery'
import {useTranslation} from '@/translations/useTranslation'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {OneInviteRecommendation} from '../recommendations/OneInviteRecommendation'
import {useInviteRecommendations} from '../recommendations/useInviteRecommendations'
import {ContactsPermissionsCard} from './ContactsPermissionsCard'
import {
  type ContactsSheetEntry,
  type ContactsSheetHeader,
  filterItems,
  toEntries,
} from './contactsSheetItems'

type ContactsSheetProps = {
  /** False if the user has just answered the system's permission dialog. */
  asksForAccess?: boolean
  context: string
  loggingParams: Record<string, string>
  onDismiss: () => void
  visible: boolean
}

/** People whom the user can invite: recommendations from the back end, then the phone's contacts. */
export function ContactsSheet({
  asksForAccess = true,
  context,
  loggingParams,
  onDismiss,
  visible,
}: ContactsSheetProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const logOpening = useEffectEvent(() =>
    logger.logEvent(AnalyticsEvent.Invite_ContactsMenu, loggingParams),
  )
  useEffect(() => {
    if (visible) logOpening()
  }, [visible])

  return (
    <NativeModal
      closeButton
      horizontalSeparator={false}
      onDismiss={onDismiss}
      title={t('invites:contacts')}
      visible={visible}
    >
      {visible && <ContactsSheetBody asksForAccess={asksForAccess} context={context} />}
    </NativeModal>
  )
}

/** Shows the sheet for this long before the system's permission dialog covers it, in milliseconds. */
const permissionRequestDelay = 1000

function ContactsSheetBody({
  asksForAccess,
  context,
}: Required<Pick<ContactsSheetProps, 'asksForAccess' | 'context'>>) {
  const {isMissing, isPending, requestPermissions} = useContactsPermissions({enabled: true})
  const requestAccess = useEffectEvent(() => void requestPermissions('ContactsSheet', false))
  useEffect(() => {
    if (!asksForAccess || !isMissing) return undefined
    const timer = setTimeout(() => requestAccess(), permissionRequestDelay)
    return () => clearTimeout(timer)
  }, [asksForAccess, isMissing])

  if (isPending) return <LoadingScreen />
  if (!isMissing) return <PeopleToInvite context={context} />
  return (
    <View style={styles.card}>
      <ContactsPermissionsCard context={context} useCardContainer={false} />
    </View>
  )
}

function PeopleToInvite({context}: {context: string}) {
  const {t} = useTranslation()
  const {communityId} = useContext(CommunityContext)
  const contacts = useContactsQuery({enabled: true, upload: true})
  const {inviteRecommendations} = useInviteRecommendations({communityId, context, enabled: true})
  const [filter, setFilter] = useState('')
  const entries = useMemo(
    () => toEntries(inviteRecommendations, contacts),
    [contacts, inviteRecommendations],
  )
  const items = filterItems(entries, filter)
  const emptyText = items.length ? '' : t('chats:newPersonSearchError', {query: filter})
  useAnnouncement(emptyText)

  const renderItem = ({item}: {item: ContactsSheetEntry | ContactsSheetHeader}) =>
    typeof item === 'string' ? (
      <ZorviTypography role="heading" style={styles.header} variant="title2-semibold">
        {t(item)}
      </ZorviTypography>
    ) : (
      <View style={styles.entry}>
        <OneInviteRecommendation
          communityId={communityId}
          context={context}
          fullName={item.fullName}
          inviteeUserId={item.userId}
          isRemoved={item.isRemoved}
          phoneNumber={item.phoneNumber}
          recommended={item.recommended}
        />
      </View>
    )

  return (
    <KeyboardAwareList
      ListFooterComponent={
        emptyText ? (
          <ZorviTypography align="center" style={styles.empty}>
            {emptyText}
          </ZorviTypography>
        ) : undefined
      }
      ListHeaderComponent={
        <ZorviFilterInput
          label={t('shared:filterByName')}
          onChangeText={setFilter}
          value={filter}
        />
      }
      contentContainerStyle={styles.list}
      data={items}
      keyExtractor={item => (typeof item === 'string' ? item : item.key)}
      keyboardShouldPersistTaps="handled"
      onScrollBeginDrag={Keyboard.dismiss}
      renderItem={renderItem}
    />
  )
}

const {SPACING} = StyleConstants

const styles = StyleSheet.create({
  card: {
    ...ViewStyles.Centered,
    // If centered, the picture would make the card wider than the sheet.
    alignItems: 'stretch',
    alignSelf: 'center',
    maxWidth: 300,
    width: '100%',
  },
  empty: {alignSelf: 'center', maxWidth: 300, paddingTop: SPACING * 2},
  entry: {paddingVertical: SPACING / 2},
  header: {paddingBottom: SPACING / 2, paddingTop: SPACING},
  list: {padding: SPACING},
})
