import {type ComponentProps, useState} from 'react'
import {COMMUNITY_ID_FULL, TESTDATA_COMMUNITY_PROFILES} from '@/features/gallery/TestData'
import {EditUserProfileMode, EditUserProfileState} from '@/model/account/editUserProfileState'
import {samplePhoto} from '@/ui/gallery/samplePhoto'
import {Scrolling} from '@/ui/gallery/Scrolling'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureEditUserProfile} from './PureEditUserProfile'

const form = (props: Partial<ComponentProps<typeof PureEditUserProfile>> = {}) =>
  function EditUserProfileStory() {
    const [state, setState] = useState<EditUserProfileState>(EditUserProfileState.EMPTY)
    return (
      <PureEditUserProfile
        communityProfile={TESTDATA_COMMUNITY_PROFILES[COMMUNITY_ID_FULL]}
        initialFirstName=""
        initialLastName=""
        mode={EditUserProfileMode.EXPRESS_INTEREST}
        onSuccess={async () => undefined}
        setState={setState}
        state={state}
        userBio=""
        userGoals=""
        userId="u1"
        userProfilePhotoUri=""
        {...props}
      />
    )
  }

export const EditUserProfileStories: StoryGroup = {
  decorators: [Scrolling],
  stories: {
    '1. default state': form(),
    '2. with values': form({
      initialFirstName: 'Grace',
      initialLastName: 'Okafor',
      userBio: 'About me text',
      userGoals: 'Interests text',
      userId: 'u2',
      userProfilePhotoUri: samplePhoto(300),
    }),
  },
  title: 'UserProfiles/Edit',
}
