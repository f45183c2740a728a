/*
 * Shows a link on one line beside a copy icon, and copies it when pressed. The caller's onPress
 * waits for the copy and runs if it succeeded, so it can be used to confirm it.
 */
import Copy from 'lucide-react-native/icons/copy'
import {type StyleProp, StyleSheet, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type CopyableLinkProps = {
  link: string
  /** Called after the link has been copied. */
  onPress?: () => void
  /**
   * Applied after the row's own styles, so it can override them.
   */
  style?: StyleProp<ViewStyle>
}

/** Shows a link without "https://", and copies the full URL. */
export function CopyableLink({link, onPress, style}: CopyableLinkProps) {
  const copyText = useCopyText()
  const {t} = useTranslation()
  const copy = async () => {
    if (await copyText(/^https?:/.test(link) ? link : `https://${link}`)) onPress?.()
  }
  const shownLink = link.replace(/^https?:\/\//, '')
  return (
    <FadingPressable
      accessibilityLabel={`${t('shared:copy')}: ${shownLink}`}
      onPress={copy}
      role="button"
      style={[styles.row, style]}
    >
      <ZorviTypography numberOfLines={1} style={styles.link}>
        {shownLink}
      </ZorviTypography>
      <Copy color={NewPalette.fg} size={20} />
    </FadingPressable>
  )
}

/**
 * The link takes the width beside the icon, so a long one is cut off instead of pushing the icon
 * out.
 */
const styles = StyleSheet.create({
  link: {flex: 1},
  row: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.grey[100],
    borderRadius: StyleConstants.ROUNDNESS,
    flex: 1,
    gap: 8,
    minHeight: 48,
    paddingHorizontal: StyleConstants.SPACING,
  },
})
