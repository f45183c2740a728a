import Plus from 'lucide-react-native/icons/plus'
import {StyleSheet, View} from 'react-native'
import {RoleSelector} from '@/features/roles/picker/RoleSelector'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type TopicRolesFieldProps = {onChange: (roleIds: string[]) => void; roleIds: readonly string[]}

/** Selects roles, whose users become members of a private topic. */
export function TopicRolesField({onChange, roleIds}: TopicRolesFieldProps) {
  const {t} = useTranslation()
  return (
    <View>
      <ZorviTypography variant="body1-medium">{t('roles:title')}</ZorviTypography>
      <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
        {t('topics:addRolesExplainerText')}
      </ZorviTypography>
      <RoleSelector
        Icon={Plus}
        description={t('roles:selectRole')}
        onChange={onChange}
        style={styles.selector}
        testID={TestId.RoleSelector_Open}
        title={t('roles:title')}
        value={roleIds}
      />
    </View>
  )
}

const styles = StyleSheet.create({selector: {marginTop: 8}})
