import Ban from 'lucide-react-native/icons/ban'
import Sprout from 'lucide-react-native/icons/sprout'
import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import type {EventAttendance, EventRecord} from '@/model/events/eventRecords'
import {GetEventWaitlist} from '@/model/events/eventWaitlist'
import {HumanReadableDateAndTimeRange} from '@/model/events/rules/eventTexts'
import {HasEventEnded, NormalizedName} from '@/model/events/rules/eventTimes'
import {useClock, useDeviceTimezone} from '@/model/time/useClock'
import {useVisibleRolesAttachedToEvent} from '@/model/events/useVisibleRolesAttachedToEvent'
import type {CommunityState} from '@/model/groups/useCommunityStateQuery'
import {useTranslation} from '@/translations/useTranslation'
import {usePress} from '@/ui/buttons/usePress'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {SkeletonSquircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventBadge} from './EventBadge'
import {eventPressTiming, type EventPressTiming} from './eventPressTiming'
import {FallbackImage} from './FallbackImage'
import {PrivateEventTag} from './PrivateEventTag'
import {WaitlistStatusMessage} from './WaitlistStatusMessage'

export type NewEventCardProps = {
  eventId?: string
  /** Height of the row, and size of its square image. */
  height?: number
  /** The user hasn't seen the event yet. */
  isNew?: boolean
  onPress?: (eventId: string, timing: EventPressTiming) => void
  /** Rendered below the texts on narrow screens. */
  rightElement?: ReactNode
  testID?: string
}

type PureEventCardProps = NewEventCardProps & {
  communityState: CommunityState | null | undefined
  /** Null while loading. */
  event: EventRecord | null
  eventAttendance: EventAttendance | null
  userId: string
}

/** On narrower screens, the name is unreadable next to `rightElement`. */
const minWidthForRightElement = 360

export function PureEventCard({event, ...props}: PureEventCardProps) {
  return event ? <LoadedCard {...props} event={event} /> : <LoadingCard {...props} />
}

export function LoadingCard({height = 100, testID}: NewEventCardProps) {
  return (
    <View style={[styles.row, styles.side, {height}]} testID={testID}>
      <SkeletonSquircle size={height} style={styles.picture} />
      <View style={styles.loadingTexts}>
        <SkeletonText height={30} />
        <SkeletonText />
      </View>
    </View>
  )
}

function LoadedCard({
  communityState,
  event,
  eventAttendance,
  eventId = '',
  height = 100,
  isNew = false,
  onPress,
  rightElement,
  testID,
  userId,
}: PureEventCardProps & {event: EventRecord}) {
  const {t} = useTranslation()
  const {matchXs, width} = useContentDimensions()
  const press = usePress(() => onPress?.(eventId, eventPressTiming(event)), usePressGuard())
  const {canceled = false, image, timestamp = 0, timestampEnd = 0, timezone} = event
  const isPrivate = useVisibleRolesAttachedToEvent({communityState, event}) !== null
  const hasEnded = useClock(now => HasEventEnded(event, now))
  const showsNew = isNew && !canceled && !hasEnded && timestampEnd > 0
  const hasTags = isPrivate || showsNew || canceled
  const waitlist = canceled ? null : GetEventWaitlist(event, eventAttendance)
  const viewerZone = useDeviceTimezone()
  const dates = HumanReadableDateAndTimeRange(timestamp, timestampEnd, viewerZone, timezone)
  const isStacked = !!rightElement && width > 0 && width < minWidthForRightElement

  return (
    <View
      style={[
        isStacked ? styles.stack : styles.row,
        {minHeight: height},
        (canceled || hasEnded) && styles.dimmed,
      ]}
      testID={testID}
    >
      <Pressable
        disabled={!onPress}
        onPress={press}
        role={onPress && 'button'}
        style={[
          styles.row,
          styles.side,
          !isStacked && styles.event,
          !!rightElement && !isStacked && styles.besideElement,
        ]}
      >
        {image ? (
          <ZorviImage
            resizeHeight={2 * height}
            resizeWidth={2 * height}
            style={[styles.picture, {height, width: height}]}
            uri={image}
          />
        ) : (
          <FallbackImage size={height} />
        )}
        <View style={[styles.texts, {paddingLeft: StyleConstants.SPACING * (matchXs ? 1 : 2)}]}>
          {hasTags && (
            <View style={styles.tags}>
              {isPrivate && <PrivateEventTag style={styles.tag} />}
              {showsNew && <EventBadge Icon={Sprout} label={t('topics:new')} />}
              {canceled && (
                <EventBadge
                  backgroundColor={NewPalette.error.base}
                  Icon={Ban}
                  label={t('shared:canceled')}
                />
              )}
            </View>
          )}
          <ZorviTypography
            allowFontScaling={false}
            color={NewPalette.grey[990]}
            numberOfLines={2}
            variant="title2-semibold"
          >
            {NormalizedName(event)}
          </ZorviTypography>
          <ZorviTypography
            allowFontScaling={false}
            color={NewPalette.grey[950]}
            numberOfLines={rightElement ? 3 : 2}
            style={styles.line}
            variant="body2-regular"
          >
            {dates}
          </ZorviTypography>
          <WaitlistStatusMessage
            containerStyle={styles.line}
            dense
            userId={userId}
            waitlist={waitlist}
          />
        </View>
      </Pressable>
      {rightElement && (
        <View
          style={[
            styles.rightElement,
            isStacked && {marginLeft: height + 2 * StyleConstants.SPACING},
          ]}
        >
          {rightElement}
        </View>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  besideElement: {paddingRight: 4},
  dimmed: {opacity: 0.5},
  event: {flex: 1},
  line: {marginTop: 4},
  loadingTexts: {flex: 1, gap: 8, paddingLeft: StyleConstants.SPACING},
  picture: {borderRadius: StyleConstants.ROUNDNESS},
  rightElement: {alignItems: 'flex-start', paddingRight: StyleConstants.SPACING},
  row: ViewStyles.Row,
  side: {paddingHorizontal: StyleConstants.SPACING},
  stack: {gap: 8},
  tag: {borderWidth: 0, minHeight: 24, paddingHorizontal: 8},
  tags: {...ViewStyles.Row, gap: 8, marginBottom: 8},
  texts: {flex: 1},
})
