import {type ComponentProps, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import type {StoryGroup} from '@/ui/gallery/storyGroup'
import {Spacer} from '@/ui/layout/Spacer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviDialog} from './ZorviDialog'

type DialogProps = Omit<ComponentProps<typeof ZorviDialog>, 'visible'>

function DialogDemo() {
  const [isVisible, setIsVisible] = useState(false)
  const minimal: DialogProps = {
    dismissable: true,
    onDismiss: () => setIsVisible(false),
    title: 'Dialog!',
  }
  const [dialog, setDialog] = useState(minimal)
  const dialogs: Record<string, DialogProps> = {
    Minimal: minimal,
    'Lots of text': {
      ...minimal,
      body: 'Everybody who has registered hears that the walk begins an hour later. '.repeat(12),
      title: 'A title that says so much about the dialog beneath it that it takes several lines',
    },
    'Multiple buttons': {
      ...minimal,
      actions: [{label: 'one'}, {label: 'two'}, {label: 'three'}],
    },
    'Dont show again': {...minimal, offerDontShowAgain: true},
  }
  return (
    <View style={styles.demo}>
      {Object.entries(dialogs).map(([name, props]) => (
        <View key={name}>
          <NewZorviButton
            debounce={false}
            label={name}
            onPress={() => {
              setDialog(props)
              setIsVisible(true)
            }}
          />
          <Spacer />
        </View>
      ))}
      <ZorviDialog {...dialog} visible={isVisible} />
    </View>
  )
}

const styles = StyleSheet.create({demo: {padding: StyleConstants.SPACING}})

export const ZorviDialogStories: StoryGroup = {
  stories: {all: DialogDemo},
  title: 'UI/ZorviDialog',
}
