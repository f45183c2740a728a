import {LinearGradient} from 'expo-linear-gradient'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {EventPressTiming} from '../cards/eventPressTiming'
import {NewEventCard} from '../cards/NewEventCard'
import {PendingEvents} from '../pending/PendingEvents'
import type {EventListItem, EventListSection} from './buildEventList'

type EventListRowProps = {
  isLoadingMore: boolean
  isNew: boolean
  item: EventListItem
  /** Undefined if there are no older events. */
  loadMore?: () => void
  onPress: (eventId: string, timing: EventPressTiming) => void
}

const titleKeys = {
  now: 'events:happeningNow',
  past: 'events:past',
  pending: 'events:pending',
  upcoming: 'events:upcomingEvents',
} as const satisfies Record<EventListSection, string>

export function EventListRow(props: EventListRowProps) {
  return (
    <View style={styles.row}>
      <RowContent {...props} />
    </View>
  )
}

function RowContent({isLoadingMore, isNew, item, loadMore, onPress}: EventListRowProps) {
  const {t} = useTranslation()
  switch (item.kind) {
    case 'day':
      return (
        <View style={styles.heading}>
          <ZorviTypography allowFontScaling={false} variant="body2-medium">
            {item.label}
          </ZorviTypography>
        </View>
      )
    case 'event':
      return (
        <NewEventCard
          eventId={item.eventId}
          height={110}
          isNew={isNew}
          onPress={onPress}
          testID={`event-card-${item.eventId}`}
        />
      )
    case 'listHeader':
      return loadMore ? (
        <View style={styles.listHeader}>
          <NewZorviButton
            busy={isLoadingMore}
            label={t('shared:loadMore')}
            mode="outlined"
            onPress={loadMore}
            size="tiny"
            width="50%"
          />
        </View>
      ) : null
    case 'pendingList':
      return <PendingEvents hideLabel />
    case 'section':
      return (
        <>
          <View style={styles.heading}>
            <ZorviTypography allowFontScaling={false} role="heading" variant="body1-semibold">
              {t(titleKeys[item.section])}
            </ZorviTypography>
          </View>
          <LinearGradient colors={[NewPalette.bg, NewPalette.clear]} style={styles.fade} />
        </>
      )
  }
}

const styles = StyleSheet.create({
  fade: {height: 8, left: 0, pointerEvents: 'none', position: 'absolute', right: 0, top: 28},
  heading: {
    backgroundColor: NewPalette.bg,
    height: 28,
    justifyContent: 'flex-end',
    paddingHorizontal: StyleConstants.SPACING,
  },
  listHeader: {alignItems: 'center', justifyContent: 'center', height: 56},
  row: {alignSelf: 'center', maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
})
