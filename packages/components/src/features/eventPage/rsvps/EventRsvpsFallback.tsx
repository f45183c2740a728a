import Lock from 'lucide-react-native/icons/lock'
import {Pressable, StyleSheet, View} from 'react-native'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {useFullScreenToast} from '../../../ui/overlays/useFullScreenToast'
import {PureAvatar} from '../../../ui/people/PureAvatar'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useTranslation} from '../../../translations/useTranslation'
import {AnalyticsEvent} from '../../../model/analytics/AnalyticsEvent'
import {useLoggingService} from '../../../model/analytics/LoggingContext'

const rows = [1, 2, 3, 4, 5, 6, 7, 8]

/** Stands for the names of those who come, for people who may not read them. */
export function EventRsvpsFallback() {
  const logger = useLoggingService()
  const showToast = useFullScreenToast()
  const {t} = useTranslation()
  return (
    <View style={styles.list}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('events:rsvpGoing')}
      </ZorviTypography>
      <View aria-hidden style={styles.rows}>
        {rows.map(row => (
          <View key={row} style={styles.row}>
            <PureAvatar size={40} />
            <View style={styles.name} />
          </View>
        ))}
      </View>
      <Pressable
        onPress={() => {
          logger.logEvent(AnalyticsEvent.Event_FeatureUnavailable, {context: 'eventPageAttendees'})
          showToast({
            icon: 'message-text',
            subtext: t('events:viewAttendeesIsOnlyAvailableToMembers'),
            text: t('events:joinToSeeAttendees'),
          })
        }}
        role="button"
        style={styles.cover}
      >
        <Lock color={NewPalette.secondary.base} size={32} />
        <ZorviTypography align="center" variant="body1-semibold">
          {t('events:signUpToSeeDetails')}
        </ZorviTypography>
      </Pressable>
    </View>
  )
}

const styles = StyleSheet.create({
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
  },
  list: {gap: StyleConstants.SPACING, paddingTop: 24},
  name: {
    backgroundColor: NewPalette.grey[200],
    borderRadius: 4,
    height: 14,
    opacity: 0.5,
    width: '50%',
  },
  row: {alignItems: 'center', flexDirection: 'row', gap: 12},
  rows: {gap: 12, opacity: 0.4},
})
