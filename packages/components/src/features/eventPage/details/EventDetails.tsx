import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import defaultGroup from '@/assets/defaultGroup.jpg'
import {SupportingMembershipsCard} from '@/features/payments/promotion/SupportingMembershipsCard'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventRecord} from '@/model/events/eventRecords'
import {listEventRsvps} from '@/model/events/eventRsvps'
import {type EventsRootState, selectHasOthersRsvps} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventCover} from '@/model/events/openEvent/useEventCover'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {useGroupMembership} from '@/model/groups/join/useGroupMembership'
import {useMembersListener} from '@/model/members/useGroupMembers'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviTagline} from '@/ui/branding/ZorviTagline'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {Cover, useCoverScroll} from '@/ui/layout/header/CoverFrame'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {FlatList} from '@/ui/lists/FlatList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useMaxImageHeight} from '@/ui/media/useMaxImageHeight'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import {ExpandableText} from '@/ui/text/ExpandableText'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventAttendanceList} from '../attendance/EventAttendanceList'
import {EventAttendeeMenu} from '../rsvps/EventAttendeeMenu'
import {EventRsvpsFallback} from '../rsvps/EventRsvpsFallback'
import {buildRsvpRows, buildRsvpSections, type RsvpRow} from '../rsvps/rsvpRows'
import {RsvpPerson, SectionHeader} from '../rsvps/RsvpRowView'
import {EventButtons} from './EventButtons'
import {EventCollaborators, Hosts} from './EventGroups'
import {EventHeader} from './EventHeader'
import {EventMediaAlbumSection} from './EventMediaAlbumSection'
import {EventPayments} from './EventPayments'
import {SkeletonEventDetails} from './SkeletonEventDetails'
import {useEventPageEffects} from './useEventPageEffects'

type EventDetailsProps = {
  context?: 'public'
  disableRedirect?: boolean
  isInvite?: boolean
  onChatPress?: () => void
}

/**
 * The scrollable content of all event pages. A single list renders the event as header and the attendees as
 * rows.
 */
export function EventDetails(props: EventDetailsProps) {
  const [{event}] = useContext(ActiveEventContext)
  useEventPageEffects({disableRedirect: props.disableRedirect ?? false})
  return event ? <LoadedDetails {...props} event={event} /> : <SkeletonEventDetails />
}

const noSections: never[] = []

const useRsvpRows = (event: EventRecord) => {
  const [{eventAttendance, eventAttendanceMetadata, eventId, isDraft}] =
    useContext(ActiveEventContext)
  const {hasPermissions, userId} = useEventViewer()
  // Not `selectEventRsvps`: the store may not contain the event and its hosts yet.
  const lists = listEventRsvps(event, eventAttendance ?? undefined)
  const areOthersKnown = useSelector((state: EventsRootState) =>
    selectHasOthersRsvps(state, eventId, userId),
  )
  const [toggled, setToggled] = useState<Record<string, boolean>>({})
  const isListed = hasPermissions && !event.canceled && !isDraft
  const isShown = isListed && areOthersKnown && eventAttendance !== null
  const sections = isShown
    ? buildRsvpSections(eventAttendanceMetadata ?? noSections, lists, eventAttendance)
    : noSections
  return {
    isEmpty: isShown && Object.values(lists).every(list => list.length === 0),
    rows: buildRsvpRows(sections, toggled),
    rsvpCount: lists.going.length + lists.waitlisted.length,
    toggle: (id: string, isOpen: boolean) => setToggled(current => ({...current, [id]: !isOpen})),
  }
}

function LoadedDetails({event, ...props}: EventDetailsProps & {event: EventRecord}) {
  const logger = useLoggingService()
  const [{attendanceModalVisible}, change] = useContext(ActiveEventContext)
  const {isEventAdmin, isHost, userId: viewerId} = useEventViewer()
  const {isEmpty, rows, rsvpCount, toggle} = useRsvpRows(event)
  // The rows need the member list for the guest badge and the members' event counts.
  const {communityId = ''} = event
  const isGroupMember = useGroupMembership(communityId) === GroupMembership.MEMBER
  useMembersListener(isGroupMember ? communityId : '')
  const {t} = useTranslation()
  const [selectedId, setSelectedId] = useState('')
  const openMenu = (userId: string) => {
    logger.logEvent(AnalyticsEvent.MEMBER_PROFILE_TAPPED, {context: 'eventDetails'})
    setSelectedId(userId)
  }

  const renderRow = ({item}: {item: RsvpRow}) => (
    <View style={styles.person}>
      {item.kind === 'section' ? (
        <SectionHeader
          isOpen={item.isOpen}
          onPress={() => toggle(item.section.descriptor.id, item.isOpen)}
          section={item.section}
        />
      ) : (
        <RsvpPerson
          isEventAdmin={isEventAdmin}
          mayReadNotes={isEventAdmin || isHost || item.userId === viewerId}
          onPress={openMenu}
          position={item.position}
          section={item.section}
          userId={item.userId}
        />
      )}
    </View>
  )

  return (
    <>
      <FlatList
        {...useCoverScroll()}
        ListFooterComponent={<Footer event={event} isInvite={props.isInvite ?? false} />}
        ListHeaderComponent={
          <>
            <EventBody {...props} event={event} />
            {isEmpty && (
              <ZorviTypography style={[styles.person, styles.empty]}>
                {t('events:noRsvps')}
              </ZorviTypography>
            )}
          </>
        }
        data={rows}
        keyExtractor={({key}) => key}
        renderItem={renderRow}
        showsVerticalScrollIndicator={false}
        testID={TestId.Event_ScrollView}
      />
      <EventAttendeeMenu
        hasHostPermissions={isEventAdmin || isHost}
        onDismiss={() => setSelectedId('')}
        rsvpCount={rsvpCount}
        userId={selectedId}
      />
      <NativeModal
        closeButton
        closeButtonTestID={TestId.Event_AttendanceModalCloseButton}
        onDismiss={() => change({attendanceModalVisible: false})}
        title={t('events:takeAttendance')}
        closesWithScreen
        visible={attendanceModalVisible}
      >
        {attendanceModalVisible && <EventAttendanceList />}
      </NativeModal>
    </>
  )
}

function EventBody({context, event, onChatPress}: EventDetailsProps & {event: EventRecord}) {
  const [{isDraft}] = useContext(ActiveEventContext)
  const {communityId: contextGroupId} = useContext(CommunityContext)
  const {communityId, hasPermissions, userId} = useEventViewer()
  const {t} = useTranslation()
  return (
    <View style={styles.body}>
      <Cover>
        <EventPicture event={event} />
      </Cover>
      <EventHeader event={event} isPublic={context === 'public'} />
      <EventButtons event={event} onChatPress={onChatPress} />
      <HorizontalSeparator />
      <View style={styles.sections}>
        {communityId !== '' && !event.collaborators && (
          <SupportingMembershipsCard
            communityId={communityId}
            context="eventDetails"
            event={event}
            userId={userId}
          />
        )}
        <Hosts />
        <EventCollaborators />
        {event.notes ? (
          <View style={styles.about}>
            <ZorviTypography role="heading" variant="title2-semibold">
              {t('shared:about')}
            </ZorviTypography>
            <ExpandableText numberOfLines={6}>{event.notes}</ExpandableText>
          </View>
        ) : null}
        <EventMediaAlbumSection communityId={contextGroupId || communityId} />
        <EventPayments event={event} />
        {!hasPermissions && !event.canceled && !isDraft && <EventRsvpsFallback />}
      </View>
    </View>
  )
}

function EventPicture({event}: {event: EventRecord}) {
  const {matchXs} = useContentDimensions()
  const maxHeightStyle = useMaxImageHeight()
  const uri = useEventCover(event)
  return uri === null ? null : (
    <ZorviImage
      aspectRatio={1}
      resizeHeight={750}
      resizeQuality={90}
      resizeWidth={750}
      source={defaultGroup}
      style={[styles.cover, maxHeightStyle, !matchXs && styles.insetCover]}
      uri={uri}
    />
  )
}

function Footer({event, isInvite}: {event: EventRecord; isInvite: boolean}) {
  const {isMember} = useEventViewer()
  return (
    <View style={styles.footer}>
      {!isMember && !!event.communityId && !isInvite && <ZorviTagline context="event-details" />}
    </View>
  )
}

const styles = StyleSheet.create({
  about: {gap: 8},
  body: {alignSelf: 'center', maxWidth: StyleConstants.COLUMN, width: '100%'},
  cover: {width: '100%'},
  empty: {paddingTop: 24},
  footer: {paddingBottom: 150, paddingTop: 24},
  insetCover: {borderRadius: StyleConstants.ROUNDNESS},
  person: {
    alignSelf: 'center',
    maxWidth: StyleConstants.COLUMN,
    paddingHorizontal: StyleConstants.SPACING,
    width: '100%',
  },
  sections: {gap: 24, paddingHorizontal: StyleConstants.SPACING},
})
