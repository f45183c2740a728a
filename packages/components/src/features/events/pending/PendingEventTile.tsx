/*
 * Renders one pending event as a square picture tile with a label for its kind and the event's
 * name, and opens the matching screen on tap. The item's type drives both the label and the
 * destination, each with its own fallback for an unknown type: the tile then looks like an
 * invitation, but tapping it doesn't navigate. Destinations are built as link paths and opened
 * through the deep link handling.
 */
import {LinearGradient} from 'expo-linear-gradient'
import Camera from 'lucide-react-native/icons/camera'
import HeartHandshake from 'lucide-react-native/icons/heart-handshake'
import Mail from 'lucide-react-native/icons/mail'
import Pencil from 'lucide-react-native/icons/pencil'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {LightPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {PendingEventItem} from '../queries/useMyPendingEventsQuery'

/**
 * A new type needs an entry here and a case in `findPath`; with only one of them, the tile gets
 * the wrong label or leads nowhere.
 */
const kinds = {
  collab: {Icon: HeartHandshake, labelKey: 'events:collab'},
  draft: {Icon: Pencil, labelKey: 'events:draft'},
  invite: {Icon: Mail, labelKey: 'invites:invite'},
} as const

/** The screen that handles the pending event, or '' for types that this version of the app doesn't know. */
const findPath = ({event, inviteId, type}: PendingEventItem, activeCommunityId: string) => {
  // Tolerates an item without an event, although the tile returns before it can open one.
  const {communityId, eventId = ''} = event ?? {}
  switch (type) {
    case 'draft':
      // A draft without a group is a personal event and has its own details screen.
      return communityId
        ? ZorviLinks.Event_Details(communityId, eventId)
        : ZorviLinks.MyEvents_EventDetails(eventId)
    case 'collab':
      // Uses the active group rather than the event's own, because a co-hosting request is
      // answered on behalf of the group that was asked.
      return ZorviLinks.Events_Collab_Request({communityId: activeCommunityId, eventId})
    case 'invite':
      // No group is passed, even if the event has one. The invite id goes along so that the link
      // identifies the invitation as well as the event.
      return ZorviLinks.Event_Details(undefined, eventId, inviteId)
    default:
      return ''
  }
}

/** A pending event. Uses the light palette in dark mode too. */
export function PendingEventTile({item, testID}: {item: PendingEventItem; testID: string}) {
  const {t} = useTranslation()
  const {matchXs} = useContentDimensions()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const communityId = useSelector(selectActiveCommunityId)
  const {event, type} = item
  // Comes after the hooks, which must run in the same order on each render, whether or not the
  // item has an event.
  if (!event) return null
  // The type may come from a newer server, so the lookup can miss at runtime even though the keys
  // look complete.
  const {Icon, labelKey} = kinds[type] ?? kinds.invite

  // The tap is logged even when no path is found, so types without a screen still show up in the
  // analytics.
  const open = () => {
    const {eventId} = event
    logger.logEvent(AnalyticsEvent.EVENTS_CONTENT_TAPPED, {
      bucket: 'pending',
      context: 'GroupEvents',
      eventId,
      type,
    })
    const path = findPath(item, communityId)
    // Opens on top of the current screen, so that "back" returns here.
    if (path) navigation.goToDeepLink(path, {above: true})
  }

  // Later children are painted over earlier ones: the picture or its camera substitute, then a
  // gradient from transparent to 60% black at the bottom, then the kind and the name. The gradient
  // keeps the white name readable on a bright picture, so it has to stay between the two.
  return (
    <ZorviCard
      hideShadow
      onPress={open}
      style={[styles.tile, !matchXs && styles.apart]}
      testID={testID}
    >
      {event.image ? (
        <ZorviImage
          aspectRatio={1}
          resizeHeight={2 * tileSize}
          style={styles.picture}
          uri={event.image}
        />
      ) : (
        <View style={[styles.picture, styles.noPicture]}>
          <Camera color={LightPalette.grey[500]} size={24} />
        </View>
      )}
      <LinearGradient colors={['#0000', '#0009']} style={styles.shade} />
      <View style={styles.kind}>
        <Icon color={LightPalette.white} size={16} />
        <ZorviTypography
          color={LightPalette.white}
          maxFontSizeMultiplier={maxFontScale}
          numberOfLines={1}
          style={styles.kindLabel}
          variant="body2-medium"
        >
          {t(labelKey)}
        </ZorviTypography>
      </View>
      <ZorviTypography
        color={LightPalette.white}
        maxFontSizeMultiplier={maxFontScale}
        numberOfLines={1}
        style={styles.name}
      >
        {event.name}
      </ZorviTypography>
    </ZorviCard>
  )
}

/**
 * Also sets the requested picture size, twice the tile, so 272 for a tile of 136, which keeps it
 * sharp on dense screens.
 */
const tileSize = 136
/** Limits the font scale, because the tile has a fixed size. */
const maxFontScale = 1.4
/**
 * The bar at the top and the shade at the bottom lie over the picture's corners, so each repeats
 * this radius on its own side. Otherwise their square corners would stick out.
 */
const {ROUNDNESS} = StyleConstants

const styles = StyleSheet.create({
  apart: {marginBottom: 8},
  kind: {
    ...ViewStyles.Row,
    backgroundColor: LightPalette.grey[950],
    borderTopLeftRadius: ROUNDNESS,
    borderTopRightRadius: ROUNDNESS,
    gap: 8,
    left: 0,
    padding: 8,
    position: 'absolute',
    right: 0,
    top: 0,
  },
  kindLabel: {flexShrink: 1},
  name: {
    bottom: StyleConstants.SPACING,
    left: StyleConstants.SPACING,
    position: 'absolute',
    right: StyleConstants.SPACING,
    ...TextStyles[500],
  },
  noPicture: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: LightPalette.grey[100],
  },
  picture: {borderRadius: ROUNDNESS, height: tileSize, width: tileSize},
  shade: {
    borderBottomLeftRadius: ROUNDNESS,
    borderBottomRightRadius: ROUNDNESS,
    bottom: 0,
    height: 40,
    left: 0,
    position: 'absolute',
    right: 0,
  },
  tile: {borderWidth: 0, height: tileSize, width: tileSize},
})
