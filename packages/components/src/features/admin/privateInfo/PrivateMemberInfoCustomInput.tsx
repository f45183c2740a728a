import Check from 'lucide-react-native/icons/check'
import Pencil from 'lucide-react-native/icons/pencil'
import Trash2 from 'lucide-react-native/icons/trash-2'
import X from 'lucide-react-native/icons/x'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type PrivateMemberInfoCustomInputProps = {
  customQuestion: string
  /** Called on each keystroke, so that publishing includes a question that is still being edited. */
  onChange: (text: string) => void
  /** Opens the confirmation for deleting the question and its answers. */
  onConfirmDelete: () => void
}

/** A custom question of the group, with buttons to edit and delete it. */
export function PrivateMemberInfoCustomInput({
  customQuestion,
  onChange,
  onConfirmDelete,
}: PrivateMemberInfoCustomInputProps) {
  const {t} = useTranslation()
  const [originalText, setOriginalText] = useState<string>()

  if (originalText === undefined) {
    return (
      <View style={[ViewStyles.Row, styles.question]}>
        <View style={styles.texts}>
          <ZorviTypography numberOfLines={1}>{customQuestion}</ZorviTypography>
          <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
            {t('newMemberOnboardings:textResponse')}
          </ZorviTypography>
        </View>
        <SimpleIconButton
          Icon={Pencil}
          accessibilityLabel={`${t('shared:edit')}: ${customQuestion}`}
          onPress={() => setOriginalText(customQuestion)}
          size={24}
        />
        <SimpleIconButton
          Icon={Trash2}
          accessibilityLabel={`${t('shared:delete')}: ${customQuestion}`}
          color={NewPalette.error.base}
          onPress={onConfirmDelete}
          size={24}
        />
      </View>
    )
  }

  const finish = () => {
    setOriginalText(undefined)
    if (customQuestion !== '') return
    onChange(originalText)
    onConfirmDelete()
  }
  const cancel = () => {
    setOriginalText(undefined)
    onChange(originalText)
  }
  return (
    <NewZorviTextInput
      RightComponent={
        <View style={styles.controls}>
          <SimpleIconButton
            Icon={Check}
            accessibilityLabel={t('shared:save')}
            onPress={finish}
            size={24}
            testID={TestId.EditPrivateInfo_SaveCustomQuestion}
          />
          <SimpleIconButton
            Icon={X}
            accessibilityLabel={t('shared:cancel')}
            onPress={cancel}
            size={24}
          />
        </View>
      }
      autoCapitalize="sentences"
      autoFocus
      containerStyle={styles.input}
      multiline
      numberOfLines={3}
      onChangeText={onChange}
      onSubmitEditing={finish}
      placeholder={originalText}
      returnKeyType="next"
      submitBehavior="blurAndSubmit"
      value={customQuestion}
    />
  )
}

const styles = StyleSheet.create({
  controls: {flexDirection: 'row', gap: 20},
  input: {marginVertical: 4, maxWidth: '80%'},
  question: {gap: 16, paddingVertical: 4},
  texts: {flex: 1},
})
