import {type ComponentProps, useState} from 'react'
import {COMMUNITY_ID_FULL, TESTDATA_COMMUNITY_PROFILES} from '@/features/gallery/TestData'
import {sampleWaiver} from '@/model/content/waivers/sampleWaiver'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Waiver} from './Waiver'
import {WaiverContext, WaiverUiState} from './WaiverContext'

type Signing = NonNullable<ComponentProps<typeof WaiverContext>['value']>

const signing = (state: Partial<Signing>) =>
  function WaiverStory() {
    const [uiState, setUiState] = useState(state.uiState ?? WaiverUiState.IDLE)
    const [consent, setConsent] = useState(state.consent ?? false)
    return (
      <WaiverContext
        value={{
          communityProfile: TESTDATA_COMMUNITY_PROFILES[COMMUNITY_ID_FULL] ?? null,
          document: sampleWaiver,
          failureKey: 'waiverCollections:saveError',
          hasTextChanged: false,
          sign: async () => true,
          ...state,
          consent,
          setUiState,
          toggleConsent: () => setConsent(!consent),
          uiState,
        }}
      >
        <Waiver />
      </WaiverContext>
    )
  }

export const WaiverStories: StoryGroup = {
  stories: {
    loading: signing({document: null}),
    idle: signing({}),
    saving: signing({consent: true, uiState: WaiverUiState.SAVING_CONSENT}),
    cancel: signing({uiState: WaiverUiState.CANCEL_START}),
    error: signing({consent: true, uiState: WaiverUiState.ERROR}),
  },
  title: 'Waivers/Waiver',
}
