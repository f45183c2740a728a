import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton, type NewZorviButtonProps} from '@/ui/buttons/NewZorviButton'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ZorviContextualMenu} from '../menus/ZorviContextualMenu'
import {DontShowAgainCheckbox, LearnMoreLink} from './DialogExtras'
import {type DialogProps, useDialogChoice} from './useDialogChoice'

type NewDialogAction = Pick<
  NewZorviButtonProps,
  'IconLeft' | 'color' | 'disabled' | 'label' | 'mode' | 'onPress' | 'size' | 'testID'
>

type NewZorviDialogProps = DialogProps & {
  /** Accessible name if there is no title. */
  accessibilityLabel?: string
  /** Default: an "OK" button. null: no buttons. */
  actions?: readonly NewDialogAction[] | null
  children?: ReactNode
  containerStyle?: StyleProp<ViewStyle>
}

/** A dialog as a bottom sheet. The caller must set `visible` to false in `onDismiss`. */
export function NewZorviDialog({
  accessibilityLabel,
  actions,
  body,
  children,
  containerStyle,
  dismissable = true,
  learnMoreUrl,
  offerDontShowAgain = false,
  onDismiss,
  title,
  visible,
}: NewZorviDialogProps) {
  const {t} = useTranslation()
  const {dismiss, isChecked, toggleChecked} = useDialogChoice({offerDontShowAgain, onDismiss})
  const shownActions = actions === undefined ? [{label: t('shared:ok')}] : (actions ?? [])

  return (
    <ZorviContextualMenu
      accessibilityLabel={title ?? accessibilityLabel}
      dismissable={dismissable}
      onDismiss={dismiss}
      visible={visible}
    >
      <View style={[styles.content, containerStyle]}>
        {title ? (
          <ZorviTypography allowFontScaling={false} role="heading" variant="title2-semibold">
            {title}
          </ZorviTypography>
        ) : null}
        {body ? (
          <>
            <Spacer size={8} />
            <ZorviTypography allowFontScaling={false} color={NewPalette.grey[950]}>
              {body}
            </ZorviTypography>
          </>
        ) : null}
        {children}
        {offerDontShowAgain && (
          <>
            <Spacer size={8} />
            <DontShowAgainCheckbox isChecked={isChecked} onPress={toggleChecked} />
          </>
        )}
        {learnMoreUrl ? (
          <>
            <Spacer size={8} />
            <LearnMoreLink url={learnMoreUrl} />
          </>
        ) : null}
        <Spacer size={16} />
        <View style={styles.actions}>
          {shownActions.map(({onPress, size = 'medium', ...button}, position) => (
            <NewZorviButton
              {...button}
              key={`${button.label}${position}`}
              onPress={() => {
                onPress?.()
                dismiss()
              }}
              size={size}
            />
          ))}
        </View>
      </View>
    </ZorviContextualMenu>
  )
}

const styles = StyleSheet.create({
  actions: {gap: 8},
  content: {margin: StyleConstants.SPACING},
})
