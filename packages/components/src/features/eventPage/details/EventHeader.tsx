import type {LucideIcon} from 'lucide-react-native'
import CalendarClock from 'lucide-react-native/icons/calendar-clock'
import ExternalLink from 'lucide-react-native/icons/external-link'
import MapPin from 'lucide-react-native/icons/map-pin'
import Repeat from 'lucide-react-native/icons/repeat'
import Tag from 'lucide-react-native/icons/tag'
import Users from 'lucide-react-native/icons/users'
import Video from 'lucide-react-native/icons/video'
import {type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {PrivateEventTag} from '@/features/events/cards/PrivateEventTag'
import {useOpenMap} from '@/features/events/useOpenMap'
import {
  SaveEventToCalendarDialog,
  useSaveEventToCalendar,
} from '@/features/registration/SaveEventToCalendarDialog'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {isWebAddress, addScheme} from '@/model/content/webAddress'
import type {EventRecord} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {describePlace} from '@/model/events/rules/describePlace'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {
  HumanReadableDateAndTime,
  HumanReadableDateAndTimeRange,
} from '@/model/events/rules/eventTexts'
import {NormalizedName} from '@/model/events/rules/eventTimes'
import {useVisibleRolesAttachedToEvent} from '@/model/events/useVisibleRolesAttachedToEvent'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useDeviceTimezone} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviHyperlink} from '@/ui/text/ZorviHyperlink'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type RowProps = {
  Icon: LucideIcon
  children: ReactNode
  isLink?: boolean
  onPress?: () => void
  right?: ReactNode
  testID?: string
}

function Row({Icon, children, isLink = false, onPress, right, testID}: RowProps) {
  const content = (
    <>
      <Icon color={NewPalette.fg} size={18} />
      <ZorviTypography style={[styles.rowText, isLink && styles.linked]}>
        {children}
      </ZorviTypography>
      {right}
    </>
  )
  // Without an action, screen readers shouldn't announce a button.
  return onPress ? (
    <FadingPressable
      hitSlop={{bottom: 6, top: 6}}
      onPress={onPress}
      role="button"
      style={styles.row}
      testID={testID}
    >
      {content}
    </FadingPressable>
  ) : (
    <View style={styles.row} testID={testID}>
      {content}
    </View>
  )
}

/** Name, time, location, price and links. */
export function EventHeader({event, isPublic}: {event: EventRecord; isPublic: boolean}) {
  const {communityState} = useEventViewer()
  const roles = useVisibleRolesAttachedToEvent({communityState, event})
  const {t} = useTranslation()
  return (
    <View style={styles.header}>
      {(event.canceled || roles) && (
        <View style={styles.tags}>
          {event.canceled && (
            <GreenBadge backgroundColor={NewPalette.error.base} value={t('shared:canceled')} />
          )}
          {roles && <PrivateEventTag roles={roles} testID={TestId.EventDetails_PrivateEventTag} />}
        </View>
      )}
      <ZorviTypography role="heading" testID={TestId.Event_Name} variant="heading2-bold">
        {NormalizedName(event) || `${t('shared:loading')}...`}
      </ZorviTypography>
      <DateRow event={event} />
      <PlaceRow event={event} />
      <PriceRow event={event} />
      {event.video ? <VideoRow eventId={event.eventId} video={event.video} /> : null}
      {isPublic && event.communityId ? (
        <GroupRow communityId={event.communityId} eventId={event.eventId} />
      ) : null}
    </View>
  )
}

function DateRow({event}: {event: EventRecord}) {
  const logger = useLoggingService()
  const saving = useSaveEventToCalendar()
  const viewerZone = useDeviceTimezone()
  const {
    eventId,
    recurrenceInterval,
    recurrenceUnits,
    timestamp = 0,
    timestampEnd,
    timezone,
  } = event
  return (
    <>
      <Row
        Icon={recurrenceInterval && recurrenceUnits ? Repeat : CalendarClock}
        isLink
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Event_AddToCalendar, {context: 'eventDetails', eventId})
          saving.save()
        }}
        right={<ExternalLink color={NewPalette.grey[500]} size={16} />}
        testID={TestId.Event_DateTime}
      >
        {timestampEnd
          ? HumanReadableDateAndTimeRange(timestamp, timestampEnd, viewerZone, timezone)
          : HumanReadableDateAndTime(timestamp, viewerZone, timezone)}
      </Row>
      <SaveEventToCalendarDialog saving={saving} />
    </>
  )
}

function PlaceRow({event}: {event: EventRecord}) {
  const openMap = useOpenMap(event)
  const place = describePlace(event)
  return place ? (
    <Row Icon={MapPin} isLink={openMap !== undefined} onPress={openMap}>
      {openMap ? place : <ZorviHyperlink>{place}</ZorviHyperlink>}
    </Row>
  ) : null
}

function PriceRow({event}: {event: EventRecord}) {
  const [{eventDiscountPercent, fullPriceString, userSpecificEventPriceString}] =
    useContext(ActiveEventContext)
  if (!IsPaidEvent(event) || event.canceled || !fullPriceString) return null
  // Users who registered before they got their role's discount still pay the full price.
  const isDiscounted = eventDiscountPercent > 0 && fullPriceString !== userSpecificEventPriceString
  return (
    <Row Icon={Tag} testID={isDiscounted ? TestId.Event_PriceDiscounted : TestId.Event_Price}>
      {isDiscounted && (
        <>
          <ZorviTypography color={NewPalette.grey[500]} style={styles.former}>
            {fullPriceString}
          </ZorviTypography>
          {'\u00A0'}
        </>
      )}
      {userSpecificEventPriceString}
    </Row>
  )
}

function VideoRow({eventId, video}: {eventId?: string; video: string}) {
  const logger = useLoggingService()
  const copyText = useCopyText()
  const openLink = useOpenRecordLink()
  const {t} = useTranslation()
  const [isOpen, open, close] = useZorviDialogState()
  const address = addScheme(video)
  // Older events may contain any text here.
  if (!isWebAddress(address)) {
    return (
      <Row Icon={Video}>
        <ZorviHyperlink>{video}</ZorviHyperlink>
      </Row>
    )
  }
  return (
    <>
      <Row
        Icon={Video}
        isLink
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Event_Video_LinkPress, {video})
          logger.logEvent(AnalyticsEvent.Event_Video_Menu, {eventId, video})
          open()
        }}
        testID={TestId.Event_VideoLink}
      >
        {t('events:joinVideo')}
      </Row>
      <ZorviListMenu
        items={[
          {
            icon: 'content-copy',
            key: 'copy',
            label: t('events:copyVideoLink'),
            onPress: () => {
              logger.logEvent(AnalyticsEvent.Event_Video_LinkCopied, {eventId, video})
              void copyText(video)
            },
          },
          {
            icon: 'open-in-new',
            key: 'open',
            label: t('events:openVideoLink'),
            onPress: () => {
              logger.logEvent(AnalyticsEvent.Event_Video_LinkOpened, {
                eventId,
                video,
                videoUrl: address,
              })
              openLink(address)
            },
          },
        ]}
        onDismiss={close}
        title={t('events:joinVideo')}
        visible={isOpen}
      />
    </>
  )
}

function GroupRow({communityId, eventId}: {communityId: string; eventId?: string}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const name = useCommunityProfile(communityId)?.communityName
  return name ? (
    <Row
      Icon={Users}
      isLink
      onPress={() => {
        logger.logEvent(AnalyticsEvent.PublicEvent_JoinGroup, {communityId, eventId})
        navigation.goToGroupPage(communityId, {push: true})
      }}
      testID={TestId.PublicEvent_JoinGroup}
    >
      {name}
    </Row>
  ) : null
}

const styles = StyleSheet.create({
  former: {textDecorationLine: 'line-through'},
  header: {gap: 12, padding: StyleConstants.SPACING},
  linked: {textDecorationLine: 'underline'},
  row: {alignItems: 'center', flexDirection: 'row', gap: 12, minHeight: 24},
  rowText: {flexShrink: 1},
  tags: {flexDirection: 'row', gap: 8},
})
