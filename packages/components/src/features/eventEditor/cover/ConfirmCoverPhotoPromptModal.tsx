import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {KeyboardStickyView} from '@/ui/keyboard/KeyboardStickyView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal, type NativeModalProps} from '@/ui/overlays/NativeModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type PromptProps = {
  onSubmit: (request: {prompt: string}) => void
  prompt: string
  setPrompt: (prompt: string) => void
  validate: (prompt: string) => boolean
}

/** Asks for the prompt of an AI-generated cover. */
export function ConfirmCoverPhotoPromptModal({
  onSubmit,
  prompt,
  setPrompt,
  validate,
  ...modal
}: NativeModalProps & PromptProps) {
  return (
    <NativeModal closeButton {...modal}>
      {modal.visible && (
        <Prompt onSubmit={onSubmit} prompt={prompt} setPrompt={setPrompt} validate={validate} />
      )}
    </NativeModal>
  )
}

function Prompt({onSubmit, prompt, setPrompt, validate}: PromptProps) {
  const {top} = useSafeAreaInsets()
  const {t} = useTranslation()
  const [isInvalid, setIsInvalid] = useState(false)
  const submit = () => {
    if (validate(prompt)) onSubmit({prompt})
    else setIsInvalid(true)
  }
  return (
    <>
      <View style={[styles.content, {paddingTop: StyleConstants.SPACING + top}]}>
        <ZorviTypography role="heading" style={styles.heading} variant="title1-semibold">
          {t('events:confirmCoverPhotoPromptModal.header')}
        </ZorviTypography>
        <ZorviTypography>{t('events:confirmCoverPhotoPromptModal.body')}</ZorviTypography>
        <NewZorviTextInput
          error={isInvalid && t('events:missingTitleBody')}
          label={t('shared:prompt')}
          multiline
          onChangeText={text => {
            setIsInvalid(false)
            setPrompt(text)
          }}
          onSubmitEditing={submit}
          placeholder={t('events:coverPhotoPromptPlaceholder')}
          returnKeyType="done"
          submitBehavior="blurAndSubmit"
          testID="EditEvent_CoverPrompt"
          value={prompt}
        />
      </View>
      <KeyboardStickyView style={styles.bar}>
        <NewZorviButton
          label={t('shared:generate')}
          onPress={submit}
          size="large"
          testID="EditEvent_CoverPrompt_Generate"
          width="100%"
        />
      </KeyboardStickyView>
    </>
  )
}

const styles = StyleSheet.create({
  bar: {borderTopColor: NewPalette.grey[200], borderTopWidth: 1},
  content: {
    alignSelf: 'center',
    flex: 1,
    gap: StyleConstants.SPACING,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  // Leaves room for the close button.
  heading: {paddingRight: 48},
})
