import {type ComponentProps, useState} from 'react'
import {ScrollView} from 'react-native'
import {sampleWaiver} from '@/model/content/waivers/sampleWaiver'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureWaiverAdmin} from './WaiverAdmin'

type Form = ComponentProps<typeof PureWaiverAdmin>['form']

const ignore = () => undefined

const editor = (state: Partial<Form>) =>
  function WaiverAdminStory() {
    const [isAsking, setIsAsking] = useState(state.isAsking ?? false)
    const [failureKey, setFailureKey] = useState(state.failureKey ?? null)
    const [values, setValues] = useState({body: sampleWaiver.body, isMandatoryVersion: false})
    return (
      <PureWaiverAdmin
        form={{
          changes: {},
          resetChanges: ignore,
          guard: {hasUnsavedChanges: false, isSaving: false},
          hasChanges: false,
          isNew: false,
          isSaving: false,
          submit: async () => false,
          ...state,
          ask: () => setIsAsking(true),
          close: () => setIsAsking(false),
          failureKey,
          isAsking,
          setFailureKey,
          setValue: (field, value) => setValues({...values, [field]: value}),
          values,
          hasSaveFailed: false,
        }}
        onSaved={ignore}
      />
    )
  }

export const WaiverAdminStories: StoryGroup = {
  decorators: [ScrollView],
  stories: {
    idle: editor({}),
    'save pending': editor({isAsking: true, isSaving: true}),
    'save error': editor({failureKey: 'waiverCollections:saveError'}),
  },
  title: 'Waivers/Admin',
}
