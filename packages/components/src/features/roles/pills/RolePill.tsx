import EyeOff from 'lucide-react-native/icons/eye-off'
import X from 'lucide-react-native/icons/x'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {RoleInfo} from '@/features/members/memberModals'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NamedIcon} from '@/ui/icons/NamedIcon'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type RolePillProps = {
  /** Names the screen, for analytics. */
  context: string
  onRemove?: (role: RoleRecord) => void
  role: RoleRecord
  style?: StyleProp<ViewStyle>
  testID?: string
  variant?: 'dark' | 'light'
}

/** A role as a pill; a press opens its details. */
export function RolePill({
  context,
  onRemove,
  role,
  style,
  testID,
  variant = 'light',
}: RolePillProps) {
  const {t} = useTranslation()
  const [isInfoVisible, showInfo, hideInfo] = useZorviDialogState()
  const isDark = variant === 'dark' || isInfoVisible
  const color = isDark ? NewPalette.bg : NewPalette.grey[990]
  return (
    <>
      <View style={[RollPillStyles.roleCard, isDark && styles.dark, style]}>
        <FadingPressable
          accessibilityLabel={
            role.secret ? `${role.name ?? ''}, ${t('shared:private')}` : undefined
          }
          hitSlop={{bottom: 6, top: 6}}
          onPress={showInfo}
          role="button"
          style={styles.role}
          testID={testID}
        >
          <NamedIcon color={color} name={role.icon} size={12} />
          <ZorviTypography
            color={color}
            numberOfLines={1}
            style={styles.name}
            variant="body2-medium"
          >
            {role.name}
          </ZorviTypography>
          {role.secret && (
            <>
              <ZorviTypography color={color} variant="body2-medium">
                ·
              </ZorviTypography>
              <EyeOff color={color} size={12} />
            </>
          )}
        </FadingPressable>
        {onRemove && (
          <FadingPressable
            accessibilityLabel={`${t('shared:delete')} ${role.name ?? ''}`}
            hitSlop={8}
            onPress={() => onRemove(role)}
            role="button"
          >
            <X color={color} size={12} />
          </FadingPressable>
        )}
      </View>
      <RoleInfo context={context} onDismiss={hideInfo} role={role} visible={isInfoVisible} />
    </>
  )
}

/** Also used for buttons that look like a pill. */
export const RollPillStyles = StyleSheet.create({
  roleCard: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.bg,
    borderColor: NewPalette.fg,
    borderRadius: 16,
    borderWidth: 1,
    gap: 4,
    marginRight: 8,
    minHeight: 32,
    paddingHorizontal: 12,
  },
})

const styles = StyleSheet.create({
  dark: {backgroundColor: NewPalette.grey[990]},
  name: {flexShrink: 1},
  role: {...ViewStyles.Row, flexShrink: 1, gap: 4, minHeight: 30},
})
