/*
 * Shows pending events in a horizontal strip, taken either from the active group or from the
 * user's own list. The context picks one of two queries, and the rest of the component treats
 * their results alike. Nothing is rendered, not even the heading, while there are no items or a
 * search is active, so a parent can include it unconditionally.
 */
import {Platform, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {Spacer} from '@/ui/layout/Spacer'
import {FlatList} from '@/ui/lists/FlatList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type PendingEventItem, useMyPendingEventsQuery} from '../queries/useMyPendingEventsQuery'
import {usePendingCommunityEventsQuery} from '../queries/usePendingCommunityEventsQuery'
import {PendingEventTile} from './PendingEventTile'

/**
 * The context also decides whether the note that only admins see these events appears; it is left
 * out for the user's own list.
 */
type PendingEventsProps = {
  context?: 'community' | 'myEvents'
  /** The search text of the surrounding list. Pending events are hidden during a search. */
  filterText?: string
  hideLabel?: boolean
}

const noItems: PendingEventItem[] = []

/** Horizontal list of pending events: drafts, co-hosting requests and invitations. */
export function PendingEvents({
  context = 'community',
  filterText = '',
  hideLabel = false,
}: PendingEventsProps) {
  const {t} = useTranslation()
  const {matchXs} = useContentDimensions()
  const logger = useLoggingService()
  const isOwn = context === 'myEvents'
  const communityId = useSelector(selectActiveCommunityId)
  // Both hooks are called on each render, as React requires, and `enabled` lets only the one for
  // the current context fetch.
  const groupQuery = usePendingCommunityEventsQuery({communityId, enabled: !isOwn, logger})
  const ownQuery = useMyPendingEventsQuery({enabled: isOwn})
  // Chosen by context and not by which query has data, since a disabled query may still hold
  // cached results. A query that is loading or has failed without data gives an empty list, so the
  // strip stays hidden without a spinner or an error.
  const items = (isOwn ? ownQuery.data?.pendingEvents : groupQuery.data) ?? noItems
  // Must stay below the hooks. Any search text hides the strip; the items themselves aren't
  // matched against it.
  if (filterText || !items.length) return null

  return (
    <View>
      {!hideLabel && (
        <View style={styles.label}>
          <ZorviTypography role="heading" variant="title2-semibold">
            {t('events:pending')}
          </ZorviTypography>
          {!isOwn && (
            <ZorviTypography style={TextStyles.subtext}>
              {t('events:onlyForAdmins')}
            </ZorviTypography>
          )}
        </View>
      )}
      <FlatList
        contentContainerStyle={styles.strip}
        data={items}
        horizontal
        ItemSeparatorComponent={Gap}
        keyboardShouldPersistTaps="handled"
        // An event can be listed twice, with different types.
        keyExtractor={({event, type}) => `${type} ${event?.eventId}`}
        renderItem={({index, item}) => (
          <PendingEventTile item={item} testID={`${TestId.PendingEvent_Item}-${index + 1}`} />
        )}
        showsHorizontalScrollIndicator={Platform.OS === 'web' && !matchXs}
      />
    </View>
  )
}

/**
 * Declared at module level so the list sees the same component type on each render and doesn't
 * remount the separators.
 */
const Gap = () => <Spacer size={8} />

/**
 * The strip's padding belongs to the scrolling content, not to a wrapper, so the tiles line up
 * with the heading at first but can scroll to the edge of the screen.
 */
const styles = StyleSheet.create({
  label: {paddingBottom: 24, paddingHorizontal: StyleConstants.SPACING, paddingTop: 8},
  strip: {paddingHorizontal: StyleConstants.SPACING},
})
