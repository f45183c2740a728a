import SmilePlus from 'lucide-react-native/icons/smile-plus'
import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NamedIcon} from '@/ui/icons/NamedIcon'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {parsePercentage, type RoleForm} from './roleForm'

type RoleFieldsProps = {
  /** The admin role's name and icon are the same in all groups and can't be edited. */
  isAdminRole: boolean
  onIconPress: () => void
  setValue: <Field extends keyof RoleForm>(field: Field, value: RoleForm[Field]) => void
  values: RoleForm
}

export function RoleFields({isAdminRole, onIconPress, setValue, values}: RoleFieldsProps) {
  const {t} = useTranslation()
  return (
    <View style={styles.fields}>
      <View style={styles.field}>
        <ZorviTypography variant="body1-medium">{t('roles:iconAndName')}</ZorviTypography>
        <View style={styles.iconAndName}>
          <FadingPressable
            accessibilityLabel={t('roles:chooseIcon')}
            disabled={isAdminRole}
            onPress={onIconPress}
            role="button"
            style={[styles.iconButton, isAdminRole && styles.fixedIcon]}
            testID={TestId.MemberRoles_IconPicker}
          >
            {values.icon ? (
              <NamedIcon name={values.icon} size={16} />
            ) : (
              <SmilePlus color={NewPalette.grey[950]} size={16} />
            )}
          </FadingPressable>
          <NewZorviTextInput
            accessibilityLabel={t('shared:name')}
            autoComplete="off"
            containerStyle={styles.name}
            editable={!isAdminRole}
            onChangeText={name => setValue('name', name)}
            placeholder={t('roles:namePlaceholder')}
            returnKeyType="done"
            testID={TestId.MemberRoles_NameInput}
            value={values.name}
          />
        </View>
        {isAdminRole && (
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('roles:adminRoleCannotBeEdited')}
          </ZorviTypography>
        )}
      </View>
      <NewZorviTextInput
        label={t('shared:description')}
        multiline
        onChangeText={description => setValue('description', description)}
        placeholder={t('roles:descriptionPlaceholder')}
        submitBehavior="blurAndSubmit"
        testID={TestId.MemberRoles_DescriptionInput}
        value={values.description}
      />
      <SwitchControl
        description={t(values.secret ? 'shared:adminOnlyViewable' : 'topics:publicTopicHelperText')}
        onValue={isVisible => setValue('secret', !isVisible)}
        title={t('permissions:visibility')}
        value={!values.secret}
      />
      <SwitchControl
        description={t(
          values.hasDiscount ? 'roles:membersReceiveDiscounts' : 'roles:membersNotReceiveDiscounts',
        )}
        onValue={hasDiscount => setValue('hasDiscount', hasDiscount)}
        testID={
          values.hasDiscount
            ? TestId.MemberRoles_EventDiscountOff
            : TestId.MemberRoles_EventDiscountOn
        }
        title={t('members:eventDiscount')}
        value={values.hasDiscount}
      />
      {values.hasDiscount && (
        <NewZorviTextInput
          RightComponent={<ZorviTypography>%</ZorviTypography>}
          accessibilityLabel={t('members:eventDiscount')}
          error={values.percentage > 100}
          inputMode="numeric"
          onChangeText={text => setValue('percentage', parsePercentage(text))}
          placeholder={t('roles:discountExample')}
          testID={TestId.MemberRoles_EventDiscountInput}
          value={values.percentage === 0 ? '' : String(values.percentage)}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  field: {gap: 8},
  fields: {gap: 1.5 * StyleConstants.SPACING, paddingBottom: 1.5 * StyleConstants.SPACING},
  fixedIcon: {backgroundColor: NewPalette.grey[100], borderWidth: 0},
  iconAndName: {...ViewStyles.Row, gap: 8},
  iconButton: {
    alignItems: 'center',
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    height: 53,
    justifyContent: 'center',
    width: 53,
  },
  name: {flex: 1},
})
