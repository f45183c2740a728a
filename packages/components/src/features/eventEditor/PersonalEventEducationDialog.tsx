import {useIsFocused} from '@react-navigation/native'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useUserInteractions} from '@/model/analytics/userEventsSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useAutoOpen} from '@/ui/overlays/layers/useAutoOpen'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const interactionId = 'Event_PersonalEventEducation_Viewed'

/** In milliseconds, so that the editor is seen first. */
const delay = 500

/** Explains personal events (events without a group), once per user. */
export function PersonalEventEducationDialog() {
  const {E2E_TEST_MODE} = useZorviConfig()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {t} = useTranslation()
  const {loaded, userInteractions} = useUserInteractions()
  // The dialog covers all screens, so it closes when the user leaves the editor.
  const isFocused = useIsFocused()
  const isDue = !E2E_TEST_MODE && isFocused && loaded && !userInteractions[interactionId]

  const education = useAutoOpen(isDue, delay)

  useEffect(() => {
    if (isDue) logger.logEvent(AnalyticsEvent.Event_PersonalEventEducation_Viewed)
  }, [isDue, logger])

  const close = () => {
    logger.logEvent(AnalyticsEvent.Event_PersonalEventEducation_Dismissed)
    void dispatch(IncrementUserInteraction(interactionId))
    education.close()
  }
  const points = [
    t('events:personalEventEducationPoint1'),
    t('events:personalEventEducationPoint2'),
    t('events:personalEventEducationPoint3'),
    t('events:personalEventEducationPoint4'),
  ]
  const title = t('events:personalEventEducationTitle')
  return (
    <ZorviContextualMenu
      accessibilityLabel={title}
      dismissable={false}
      visible={education.isOpen && isFocused}
    >
      <View style={styles.content}>
        <ZorviTypography role="heading" variant="title2-semibold">
          {title}
        </ZorviTypography>
        {points.map(point => (
          <View key={point} style={styles.point}>
            <ZorviTypography>•</ZorviTypography>
            <ZorviTypography style={styles.text}>{point}</ZorviTypography>
          </View>
        ))}
        <NewZorviButton label={t('shared:ok')} onPress={close} size="large" />
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING * 1.5},
  point: {flexDirection: 'row', gap: 8},
  text: {flex: 1},
})
