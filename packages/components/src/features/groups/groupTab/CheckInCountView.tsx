/*
 * Shows a given event total on a card that leads to the user's own profile. The total is a prop,
 * so the parent decides when it is known, while the user and the group for the profile link come
 * from the store.
 */
import CalendarCheck from 'lucide-react-native/icons/calendar-check'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The number of events the user has attended. Opens their profile, which lists the events. */
export function CheckInCountView({total}: {total: number}) {
  // Passed along with the user id, so that the profile opens in the context of the active group.
  const contextCommunityId = useSelector(selectActiveCommunityId)
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const userId = useSelector(selectActiveUserId)

  const openProfile = () => {
    // The context tells this press apart from the same event logged with another context.
    logger.logEvent(AnalyticsEvent.CheckInCountPressed, {context: 'groupSettings'})
    navigation.goToUserProfile({contextCommunityId, userId})
  }
  // A total of 0 is shown as "0", because the number is the text itself and not a condition for
  // showing the card.
  return (
    <ZorviCard onPress={openProfile} style={styles.card} testID={TestId.GroupSettings_CheckInView}>
      <CalendarCheck color={NewPalette.fg} size={24} />
      <View style={styles.texts}>
        <ZorviTypography variant="body1-medium">{total}</ZorviTypography>
        <ZorviTypography variant="body2-regular">{t('screenTitles:events')}</ZorviTypography>
      </View>
      <ChevronRight color={NewPalette.fg} size={24} />
    </ZorviCard>
  )
}

/**
 * The texts take up the free width, which keeps the chevron at the far end of the card.
 */
const styles = StyleSheet.create({
  card: {...ViewStyles.Row, gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  texts: {flex: 1},
})
