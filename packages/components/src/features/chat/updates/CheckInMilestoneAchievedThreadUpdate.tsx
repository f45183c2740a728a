import {StyleSheet, Text, View} from 'react-native'
import Svg, {Defs, LinearGradient, Path, Stop} from 'react-native-svg'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  selectAllUserProfiles,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {sortByName} from '@/translations/nameOrder'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useOrdinalFormatter} from './useOrdinalFormatter'

type MilestoneProps = {checkInCount?: number; threadId: string; userIds?: Record<string, true>}

/** Names the users who have reached a number of event check-ins. */
export function CheckInMilestoneAchievedThreadUpdate(milestone: MilestoneProps) {
  const {checkInCount = 0} = milestone
  const {i18n, t} = useTranslation()
  const formatOrdinal = useOrdinalFormatter()
  const ordinal =
    checkInCount === 1 ? t('shared:first').toLocaleLowerCase() : formatOrdinal(checkInCount)
  // The Japanese text uses a cardinal number.
  const usesCardinal = i18n.language.startsWith('ja')
  return (
    <View style={styles.card}>
      <Rosette count={checkInCount} />
      <ZorviTypography style={styles.text} variant="body2-regular">
        <TranslatedMarkup
          components={{list: <UsernameList {...milestone} />}}
          i18nKey={
            checkInCount === 1 ? 'topics:firstCheckInUnlocked' : 'topics:checkInMilestoneUnlocked'
          }
          values={{checkInCount: usesCardinal ? checkInCount : ordinal}}
        />
      </ZorviTypography>
    </View>
  )
}

/** The users' names, each linked to the profile. Users without a loaded profile are left out. */
function UsernameList({checkInCount = 0, threadId, userIds = {}}: MilestoneProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const profiles = useSelector((state: UserProfilesRootState) => selectAllUserProfiles(state))
  const namedUsers = Object.keys(userIds)
    .map(userId => ({name: profiles[userId]?.fullName ?? '', userId}))
    .filter(({name}) => name !== '')
  const people = sortByName(namedUsers, ({name}) => name)
  return people.map(({name, userId}, index) => (
    <Text key={userId}>
      <Text
        onPress={() => {
          logger.logEvent(AnalyticsEvent.CheckInMilestone_ThreadUpdate_Pressed, {
            checkInCount,
            threadId,
            userId,
          })
          navigation.goToUserProfile({userId})
        }}
        role="link"
        style={TextStyles.bold}
      >
        {name}
      </Text>
      {index < people.length - 1 && t('topics:betweenNames')}
    </Text>
  ))
}

const petalCount = 12

/** The SVG path of a circle with twelve petals. */
const rosettePath = () => {
  const at = (angle: number, radius: number) =>
    `${(24 + radius * Math.sin(angle)).toFixed(2)} ${(24 - radius * Math.cos(angle)).toFixed(2)}`
  const step = (2 * Math.PI) / petalCount
  const petals = Array.from({length: petalCount}, (_, index) => {
    const angle = (index + 1) * step
    return `Q${at(angle - step / 2, 27)} ${at(angle, 20)}`
  })
  return `M${at(0, 20)}${petals.join('')}Z`
}
const rosette = rosettePath()

function Rosette({count}: {count: number}) {
  return (
    <View>
      <Svg height={48} width={48}>
        <Defs>
          <LinearGradient id="milestone" x1="0" x2="1" y1="0" y2="1">
            <Stop offset="0" stopColor={NewPalette.secondary.light} />
            <Stop offset="1" stopColor={NewPalette.secondary.base} />
          </LinearGradient>
        </Defs>
        <Path d={rosette} fill="url(#milestone)" />
      </Svg>
      <View style={styles.count}>
        <ZorviTypography color={NewPalette.white} variant="body1-semibold">
          {count}
        </ZorviTypography>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {
    ...ViewStyles.Row,
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: StyleConstants.SPACING / 2,
  },
  count: {...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center'},
  text: {flex: 1},
})
