import Users from 'lucide-react-native/icons/users'
import {ScrollView, StyleSheet, View} from 'react-native'
import defaultEvent from '@/assets/defaultEvent.jpg'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {SharedEventUtils} from '@/model/events/SharedEventUtils'
import {type GroupPageEvent, useGroupPageQuery} from '@/model/groups/useGroupPageQuery'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {useDeviceTimezone} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {PureAvatar} from '@/ui/people/PureAvatar'
import {SkeletonImage, SkeletonText} from '@/ui/skeletons/skeletons'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventConstants} from './EventConstants'
import {SectionLabel} from './SectionLabel'

const maxEvents = 6
const placeholders = Array.from({length: maxEvents}, (_, index) => index)

/** The group's next events in a horizontal list. */
export function GroupPageEvents({communityId}: {communityId: string}) {
  const logger = useLoggingService()
  const openRecordLink = useOpenRecordLink()
  const {t} = useTranslation()
  const {data, isLoading} = useGroupPageQuery(communityId)
  const events = data?.events?.slice(0, maxEvents) ?? []
  if (!isLoading && events.length === 0) return null

  const open = (event: GroupPageEvent) => {
    logger.logEvent(AnalyticsEvent.GroupPage_UpcomingEvents_Clicked, {communityId})
    openRecordLink(event.deepLink, {above: true})
  }

  return (
    <View>
      <SectionLabel>{t('events:upcomingEvents')}</SectionLabel>
      <ScrollView
        contentContainerStyle={styles.strip}
        horizontal
        showsHorizontalScrollIndicator={false}
      >
        {isLoading
          ? placeholders.map(index => <EventPlaceholder key={index} />)
          : events.map((event, index) => (
              <EventCard
                event={event}
                key={event.id}
                onPress={() => open(event)}
                testID={`${TestId.GroupPage_UpcomingEvent}-${index + 1}`}
              />
            ))}
      </ScrollView>
    </View>
  )
}

function EventCard(props: {event: GroupPageEvent; onPress: () => void; testID: string}) {
  const {event, onPress, testID} = props
  const {host, image, name, rsvpCount = 0, timestamp} = event
  const {t} = useTranslation()
  const viewerZone = useDeviceTimezone()
  return (
    <ZorviCard onPress={onPress} style={styles.card} testID={testID}>
      <View style={styles.picture}>
        <ZorviImage
          source={defaultEvent}
          style={styles.image}
          uri={image || EventConstants.sampleImage}
        />
      </View>
      <View style={styles.texts}>
        <ZorviTypography numberOfLines={2} variant="body1-semibold">
          {name}
        </ZorviTypography>
        {timestamp ? (
          <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
            {SharedEventUtils.HumanReadableDateAndTime(timestamp, viewerZone)}
          </ZorviTypography>
        ) : null}
        {host && (
          <View style={styles.row}>
            <PureAvatar photoUrl={host.image} size={20} />
            <ZorviTypography numberOfLines={1} style={styles.beside} variant="body2-regular">
              {host.name}
            </ZorviTypography>
          </View>
        )}
        {rsvpCount > 0 && (
          <View style={styles.row}>
            <Users color={NewPalette.grey[500]} size={16} />
            <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
              {t('shared:memberCount', {count: rsvpCount})}
            </ZorviTypography>
          </View>
        )}
      </View>
    </ZorviCard>
  )
}

function EventPlaceholder() {
  return (
    <View style={styles.card}>
      <SkeletonImage height={120} style={styles.picture} width={180} />
      <View style={styles.texts}>
        <SkeletonText height={32} />
        <SkeletonText />
        <SkeletonText />
        <SkeletonText />
      </View>
    </View>
  )
}

const corner = StyleConstants.SPACING / 2 - 1

const styles = StyleSheet.create({
  beside: {flexShrink: 1},
  card: {width: 180},
  image: {height: '100%', width: '100%'},
  picture: {
    backgroundColor: NewPalette.grey[100],
    borderTopLeftRadius: corner,
    borderTopRightRadius: corner,
    height: 120,
    overflow: 'hidden',
  },
  row: {...ViewStyles.Row, gap: 4},
  strip: {
    gap: StyleConstants.SPACING,
    // Space for the cards' shadows.
    paddingBottom: 8,
    paddingHorizontal: StyleConstants.SPACING,
  },
  texts: {gap: 4, padding: 8},
})
