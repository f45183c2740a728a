import Trash from 'lucide-react-native/icons/trash'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type ConfirmDeletionModalProps = {
  /** Disables closing until the back end has responded. */
  busy?: boolean
  onCancel?: () => void
  onConfirm?: () => void
  onDismiss?: () => void
  variant?: 'generic' | 'photo' | 'video'
  visible: boolean
}

/** Confirms a permanent deletion. */
export function ConfirmDeletionModal({
  busy = false,
  onCancel,
  onConfirm,
  onDismiss,
  variant = 'generic',
  visible,
}: ConfirmDeletionModalProps) {
  const {t} = useTranslation()
  return (
    <ZorviContextualMenu
      accessibilityLabel={t('shared:confirmDelete')}
      onDismiss={onDismiss}
      visible={visible}
    >
      <MarkSending isSending={busy} />
      <View style={styles.body}>
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('shared:confirmDelete')}
        </ZorviTypography>
        <ZorviTypography>{t(`shared:permanentlyRemovedWarning.${variant}`)}</ZorviTypography>
        {onConfirm && (
          <NewZorviButton
            IconLeft={Trash}
            busy={busy}
            color={NewPalette.error.base}
            label={t('shared:delete')}
            onPress={onConfirm}
            size="large"
          />
        )}
        {onCancel && (
          <NewZorviButton
            color={NewPalette.fg}
            disabled={busy}
            label={t('shared:cancel')}
            mode="outlined"
            onPress={onCancel}
            size="large"
          />
        )}
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  body: {
    alignSelf: 'center',
    gap: StyleConstants.SPACING,
    maxWidth: 500,
    padding: StyleConstants.SPACING * 1.5,
    width: '100%',
  },
})
