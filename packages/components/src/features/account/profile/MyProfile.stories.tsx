import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureMyProfile} from './MyProfileEditScreen'

const empty = {bio: '', firstName: '', goals: '', lastName: '', profileLink: ''}

const filled = {
  bio: 'I moved here two years ago and still find a new street every week. On weekdays I mend bicycles; on Saturdays I walk with whoever wants to come along, however far that is.',
  firstName: 'Grace',
  goals:
    'Long walks, short books, and learning the names of birds. I would like to cook with other people more often, and to see the lighthouse before it closes for the winter.',
  lastName: 'Okafor',
  profileLink: 'https://grace.example',
}

const Narrow = ({children}: {children: ReactNode}) => <View style={styles.narrow}>{children}</View>

const styles = StyleSheet.create({narrow: {flex: 1, maxWidth: 400}})

export const MyProfileStories: StoryGroup = {
  decorators: [Narrow],
  stories: {
    filledSettings: () => <PureMyProfile record={filled} userId="abc" />,
    emptySettings: () => <PureMyProfile record={empty} userId="abc" />,
  },
  title: 'UserProfiles/MyProfile',
}
