import type {ComponentProps} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import type {TextKey} from '@/translations/textKeys'
import {t} from '@/translations/translate'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {WaitlistStatusMessage} from './WaitlistStatusMessage'

const waitlist = {
  confirmedUserIds: [],
  hasWaitlist: true,
  remainingCapacity: 0,
  totalCapacity: 3,
  waitlistUserIds: ['u1'],
}

type Case = [TextKey, ComponentProps<typeof WaitlistStatusMessage>['waitlist']]

const cases: Case[] = [
  ['shared:loading', null],
  ['events:noWaitlist', {hasWaitlist: false}],
  [
    'events:spotsAvailable',
    {...waitlist, remainingCapacity: 10, totalCapacity: 20, waitlistUserIds: []},
  ],
  ['events:waitlistFull', {...waitlist, waitlistUserIds: []}],
  ['events:onWaitlist', waitlist],
  ['shared:confirmed', {...waitlist, confirmedUserIds: ['u1'], waitlistUserIds: []}],
]

const AllCases = () => (
  <ScrollView>
    <View style={styles.column}>
      {cases.map(([caption, shown]) => (
        <View key={caption} style={styles.case}>
          <ZorviTypography variant="body1-semibold">{t(caption)}</ZorviTypography>
          <WaitlistStatusMessage userId="u1" waitlist={shown} />
        </View>
      ))}
    </View>
  </ScrollView>
)

const styles = StyleSheet.create({
  case: {marginVertical: 20},
  column: {backgroundColor: NewPalette.grey[100], paddingHorizontal: 16, width: 300},
})

export const WaitlistStatusMessageStories: StoryGroup = {
  // A getter, because translations aren't loaded yet when the module is imported.
  get stories() {
    return {[t('events:noRsvps')]: AllCases}
  },
  title: 'Events/WaitlistStatusMessage',
}
