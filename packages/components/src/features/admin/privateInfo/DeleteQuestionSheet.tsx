import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type DeleteQuestionSheetProps = {
  onConfirm: () => void
  onDismiss: () => void
  question: string
  visible: boolean
}

export function DeleteQuestionSheet({
  onConfirm,
  onDismiss,
  question,
  visible,
}: DeleteQuestionSheetProps) {
  const {t} = useTranslation()
  const title = `${t('shared:delete')} - ${question}`
  return (
    <ZorviContextualMenu accessibilityLabel={title} onDismiss={onDismiss} visible={visible}>
      <View style={styles.sheet}>
        <ZorviTypography numberOfLines={3} role="heading" variant="title2-semibold">
          {title}
        </ZorviTypography>
        <ZorviTypography color={NewPalette.error.base}>
          {t('newMemberOnboardings:deleteFieldRemoveInfo')}
        </ZorviTypography>
        <NewZorviButton
          label={t('newMemberOnboardings:confirmDelte')}
          onPress={() => {
            onConfirm()
            onDismiss()
          }}
          size="large"
        />
        <NewZorviButton
          label={t('shared:cancel')}
          mode="outlined"
          onPress={onDismiss}
          size="large"
        />
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  sheet: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
