import Plus from 'lucide-react-native/icons/plus'
import {StyleSheet, View} from 'react-native'
import firstEvent from '@/assets/firstEvent.png'
import {DefaultPictures} from '@/config/settings'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {NewZeroStateCard} from '@/ui/cards/NewZeroStateCard'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'

/** Suggests creating the group's first event to members who may do so. */
export function NoEventsYet({communityId}: {communityId: string}) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  if (!useHasRolePermission({communityId, permission: 'eventsCreate'})) return null
  return (
    <View style={styles.card}>
      <NewZeroStateCard
        body={t('events:hostGroupEventsBody')}
        buttonIcon={Plus}
        buttonLabel={t('events:createEvent')}
        buttonMode="contained"
        buttonOnPress={() => {
          logger.logEvent(AnalyticsEvent.EVENTS_ADD, {context: 'eventsZeroState'})
          navigation.goToEvent_Add({communityId})
        }}
        image={
          <ZorviImage
            resizeHeight={240}
            resizeMode="contain"
            resizeWidth={620}
            source={firstEvent}
            style={styles.picture}
            uri={DefaultPictures.firstEvent}
          />
        }
        title={t('events:hostGroupEvents')}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  card: {alignSelf: 'center', maxWidth: 400, padding: StyleConstants.SPACING, width: '100%'},
  picture: {height: 120, maxWidth: '100%', width: 310},
})
