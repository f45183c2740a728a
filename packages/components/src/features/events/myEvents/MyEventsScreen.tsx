/*
 * Shows the user's events under a header with a switch between upcoming and past ones. The content
 * is staged around the first frame: the header comes first, then placeholders if data is already
 * cached, and the full list afterwards. The chosen filter lives here and drives both the cache
 * lookup and the list.
 */
import {useNavigation} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import Plus from 'lucide-react-native/icons/plus'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useVisitCount} from '@/model/analytics/useVisitCount'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {type MyEventsFilter, MyEventsQueryKey} from '@/model/events/queries/useMyEventsQuery'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewBadge} from '@/ui/badges/NewBadge'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SwitchSelector} from '@/ui/choices/SwitchSelector'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {useHasFirstFrame} from '@/ui/layout/useHasFirstFrame'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {MyEventCards} from './MyEventCards'

/** For users without a group this is the home screen, so "back" opens the drawer. */
const useLeave = () => {
  const navigation = useZorviNavigation()
  // Asks the navigator whether there is a screen to return to, which is separate from whether the
  // user has groups.
  const {canGoBack} = useNavigation()
  const hasGroups = useSelector(selectActiveUserCommunityIds).length > 0
  return () => {
    // The drawer opens only if the user has no groups and there is no earlier screen. A user
    // without groups who came here from another screen still goes back to it.
    if (hasGroups || canGoBack()) navigation.goBack()
    else navigation.openDrawer()
  }
}

/** The user's events in all groups, and their personal events. */
export function MyEventsScreen() {
  useVisitCount('MyEventsScreen')
  const leave = useLeave()
  const {t} = useTranslation()
  // Not persisted, so the screen starts with the upcoming events each time it is mounted.
  const [filter, setFilter] = useState<MyEventsFilter>('upcoming')
  const hasFirstFrame = useHasFirstFrame()
  // Reads the cache without subscribing or fetching. It looks up the key for the current filter,
  // but matters only until the first frame: after that `hasFirstFrame` alone keeps the content
  // visible, even when the user switches to a filter that isn't cached. An empty cached list also
  // counts as cached, because only undefined means there is no data.
  const isCached = useQueryClient().getQueryData(MyEventsQueryKey(filter)) !== undefined
  return (
    <View style={styles.screen}>
      <ZorviContainer maxWidth={StyleConstants.COLUMN}>
        <MobileHeader
          left={<BackButton onPress={leave} />}
          right={<AddPersonalEvent />}
          title={t('events:myEvents')}
        />
        {/* On the first visit, the first frame shows only the header, so that the screen opens without delay. */}
        {(hasFirstFrame || isCached) && (
          <>
            <View style={styles.filter}>
              <SwitchSelector
                labelColor={NewPalette.grey[500]}
                onChange={setFilter}
                options={[
                  {label: t('events:upcoming'), value: 'upcoming'},
                  {label: t('events:past'), value: 'past'},
                ]}
                size="medium"
                style={styles.switch}
                value={filter}
              />
            </View>
            <MyEventCards filter={filter} isSkeleton={!hasFirstFrame} />
          </>
        )}
      </ZorviContainer>
    </View>
  )
}

/**
 * The badge is a sibling placed over the button rather than part of it, so the wrapping view is
 * what positions it.
 */
function AddPersonalEvent() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return (
    <View>
      <NewZorviButton
        IconLeft={Plus}
        height={48}
        label={t('events:personalEvent')}
        onPress={() => {
          // Logged before navigating, so the tap is recorded from this screen.
          logger.logEvent(AnalyticsEvent.MyEvents_AddEvent)
          navigation.goToEvent_Add()
        }}
        testID={TestId.Events_New}
        textStyle={styles.capitalized}
      />
      <View style={styles.badge}>
        <NewBadge
          color={NewPalette.white}
          size="tiny"
          userInteractionId={AnalyticsEvent.Event_PersonalEventEducation_Viewed}
        />
      </View>
    </View>
  )
}

/**
 * The badge overhangs the button's top right corner by 6 and 3 units. It ignores touches, so a tap
 * on it reaches the button beneath. The switch fills the width of narrow screens and stops growing
 * at 360.
 */
const styles = StyleSheet.create({
  badge: {pointerEvents: 'none', position: 'absolute', right: -6, top: -3},
  capitalized: {fontSize: 14, textTransform: 'capitalize'},
  filter: {alignItems: 'center', padding: StyleConstants.SPACING},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  switch: {
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.grey[100],
    borderWidth: 1,
    maxWidth: 360,
    width: '100%',
  },
})
