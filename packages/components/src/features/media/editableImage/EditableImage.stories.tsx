import {type ComponentProps, useState} from 'react'
import {samplePhoto} from '@/ui/gallery/samplePhoto'
import {Scrolling} from '@/ui/gallery/Scrolling'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {PureEditableImage} from './EditableImage'
import {EditableImageState} from './EditableImageState'

const image = (props: Partial<ComponentProps<typeof PureEditableImage>> = {}) =>
  function EditableImageStory() {
    const [state, setState] = useState<EditableImageState>(props.state ?? EditableImageState.IDLE)
    return (
      <PureEditableImage
        cropShape="circle"
        imageUri={samplePhoto(170)}
        storagePath="path"
        {...props}
        setState={setState}
        state={state}
      />
    )
  }

export const EditableImageStories: StoryGroup = {
  decorators: [Scrolling],
  stories: {
    'circle default': image({imageUri: undefined}),
    'circle image': image(),
    'square default': image({cropShape: 'square', imageUri: undefined}),
    'square image': image({cropShape: 'square'}),
    error: image({cropShape: 'square', state: EditableImageState.UPLOAD_ERROR}),
  },
  title: 'EditableImage',
}
