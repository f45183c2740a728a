import {ScrollView, StyleSheet} from 'react-native'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InAppNotificationType, IsGroupBasedInAppNotification} from './chooseBanner'
import {PureInAppNotification} from './PureInAppNotification'

const {MEMBERSHIP_FREE_TRIAL_REMINDER, MEMBERSHIP_PAST_DUE, NONE, NPS_SURVEY} =
  InAppNotificationType

const noop = () => undefined

function AllBanners() {
  return (
    <CommunityContextProvider communityId="c1">
      <ScrollView contentContainerStyle={styles.column}>
        {[NONE, NPS_SURVEY, MEMBERSHIP_FREE_TRIAL_REMINDER, MEMBERSHIP_PAST_DUE].map(type => (
          <Banner key={type} type={type} />
        ))}
      </ScrollView>
    </CommunityContextProvider>
  )
}

const Banner = ({type}: {type: InAppNotificationType}) => (
  <>
    <ZorviTypography style={styles.name} variant="caption-regular">
      {type}
    </ZorviTypography>
    <PureInAppNotification
      banner={{isAboutMembership: IsGroupBasedInAppNotification(type), sent: null, type}}
      isShown={type !== NONE}
      onDismiss={noop}
      onPress={noop}
    />
    <HorizontalSeparator />
  </>
)

const styles = StyleSheet.create({
  column: {gap: 8, paddingVertical: 16},
  name: {paddingHorizontal: 8},
})

export const InAppNotificationStories: StoryGroup = {
  stories: {'all banners': AllBanners},
  title: 'InAppNotification',
}
