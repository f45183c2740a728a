import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {NamedIcon} from '@/ui/icons/NamedIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {SectionHeader} from './memberEntries'

type SectionHeaderRowProps = {
  header: SectionHeader
  isCollapsed: boolean
  /** Opens the details of a role section's role. */
  onTextPress?: () => void
  onToggle: () => void
}

export function SectionHeaderRow({
  header: {collapsible, count, icon, label, section},
  isCollapsed,
  onTextPress,
  onToggle,
}: SectionHeaderRowProps) {
  const {t} = useTranslation()
  const text = section === 'inactive' ? label : t('shared:labelWithCount', {label, number: count})
  return (
    <View style={styles.header}>
      <NamedIcon name={icon} size={16} />
      <ZorviTypography
        color={NewPalette.grey[990]}
        onPress={onTextPress}
        role={onTextPress ? 'button' : 'heading'}
        style={[styles.text, onTextPress && styles.pressable]}
        variant="title2-semibold"
      >
        {text}
      </ZorviTypography>
      <View style={styles.gap} />
      {collapsible && (
        <SimpleIconButton
          Icon={isCollapsed ? ChevronRight : ChevronDown}
          // Different from the label of the button beside it, which opens the role.
          accessibilityLabel={onTextPress ? `${t('shared:members')}: ${text}` : text}
          aria-expanded={!isCollapsed}
          onPress={onToggle}
          size={24}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  gap: {flex: 1},
  header: {...ViewStyles.Row, gap: 8, padding: StyleConstants.SPACING},
  pressable: {...lineTouchTarget, textDecorationLine: 'underline'},
  text: {flexShrink: 1},
})
