import {ScrollView, StyleSheet, Text, useWindowDimensions, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviModal} from '../ZorviModal'
import {DontShowAgainCheckbox, LearnMoreLink} from './DialogExtras'
import {type DialogProps, useDialogChoice} from './useDialogChoice'

type DialogAction = {
  /** "" renders a text button. */
  backgroundColor?: string
  color?: string
  label?: string
  onPress?: () => void
  testID?: string
}

type ZorviDialogProps = DialogProps & {
  /** Default: an "OK" button. */
  actions?: readonly DialogAction[]
  /** See `useIsOverlayVisible`. Default: true, since a question would seem to be about the new screen. */
  closesWithScreen?: boolean
}

const defaultActions: readonly DialogAction[] = [{}]
const maxWidth = 400

/** A centred dialog with its buttons in a row. The caller must set `visible` to false in `onDismiss`. */
export function ZorviDialog({
  actions = defaultActions,
  body,
  closesWithScreen = true,
  dismissable = true,
  learnMoreUrl,
  offerDontShowAgain = false,
  onDismiss,
  title,
  visible,
}: ZorviDialogProps) {
  const {t} = useTranslation()
  const {width: windowWidth} = useWindowDimensions()
  const {dismiss, isChecked, toggleChecked} = useDialogChoice({offerDontShowAgain, onDismiss})

  return (
    <ZorviModal
      accessibilityLabel={title}
      closesWithScreen={closesWithScreen}
      dismissable={dismissable}
      onDismiss={dismiss}
      style={{maxWidth, width: windowWidth - 2 * StyleConstants.SPACING}}
      visible={visible}
    >
      <ScrollView contentContainerStyle={styles.content} style={styles.scrolling}>
        <Text allowFontScaling={false} role="heading" style={TextStyles.h6}>
          {title}
        </Text>
        {body ? (
          <Text allowFontScaling={false} style={styles.body}>
            {body}
          </Text>
        ) : null}
        {offerDontShowAgain && (
          <DontShowAgainCheckbox isChecked={isChecked} onPress={toggleChecked} />
        )}
        {learnMoreUrl ? <LearnMoreLink url={learnMoreUrl} /> : null}
      </ScrollView>
      <View style={styles.actions}>
        {actions.map(
          (
            {backgroundColor = 'transparent', color = NewPalette.fg, label, onPress, testID},
            position,
          ) => (
            <NewZorviButton
              color={backgroundColor || color}
              key={`${label}${position}`}
              label={label ?? t('shared:ok')}
              labelColor={color}
              mode={backgroundColor ? 'contained' : 'text'}
              onPress={() => {
                onPress?.()
                dismiss()
              }}
              testID={testID}
            />
          ),
        )}
      </View>
    </ZorviModal>
  )
}

const styles = StyleSheet.create({
  actions: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: 8,
    justifyContent: 'flex-end',
    padding: StyleConstants.SPACING,
    paddingTop: 0,
  },
  body: {...TextStyles.body1, color: NewPalette.grey[950]},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  scrolling: {flexGrow: 0, flexShrink: 1},
})
