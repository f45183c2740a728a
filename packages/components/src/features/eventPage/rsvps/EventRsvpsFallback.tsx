import Lock from 'lucide-react-native/icons/lock'
import {StyleSheet, View} from 'react-native'
import face1 from '@/assets/attendees/1.png'
import face2 from '@/assets/attendees/2.png'
import face3 from '@/assets/attendees/3.png'
import face4 from '@/assets/attendees/4.png'
import face5 from '@/assets/attendees/5.png'
import face6 from '@/assets/attendees/6.png'
import face7 from '@/assets/attendees/7.png'
import face8 from '@/assets/attendees/8.png'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {useFullScreenToast} from '@/ui/overlays/useFullScreenToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Illustrations, so that no real attendee can be recognized through the blur. */
const faces = [face1, face2, face3, face4, face5, face6, face7, face8]

/** A blurred placeholder for users who may not see the attendees. */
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
        {faces.map(face => (
          <View key={face} style={styles.row}>
            <ZorviImage source={face} style={styles.face} />
            <View style={styles.name} />
          </View>
        ))}
      </View>
      <FadingPressable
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
      </FadingPressable>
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
  face: {borderRadius: 20, height: 40, width: 40},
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
