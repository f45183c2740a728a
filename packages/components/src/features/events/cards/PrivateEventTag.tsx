import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {RolePill} from '@/features/roles/pills/RolePill'
import type {RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviChip} from '@/ui/badges/ZorviChip'
import {ViewStyles} from '@/ui/look/viewStyles'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'

type PrivateEventTagProps = {
  /** If set, pressing the tag lists these roles. */
  roles?: readonly RoleRecord[]
  style?: StyleProp<ViewStyle>
  testID?: string
}

/** Marks an event that is visible only to some roles. */
export function PrivateEventTag({roles, style, testID}: PrivateEventTagProps) {
  const {t} = useTranslation()
  const [isVisible, show, hide] = useZorviDialogState()
  return (
    <>
      <ZorviChip
        icon="eye-off-outline"
        iconSize={12}
        onPress={roles && show}
        style={style}
        testID={testID}
        text={t('shared:private')}
      />
      {roles && (
        <NewZorviDialog
          actions={null}
          body={t('events:privateEventDialog.body')}
          onDismiss={hide}
          title={t('shared:private')}
          visible={isVisible}
        >
          <View style={styles.roles}>
            {roles.map(role => (
              <RolePill
                context="privateEventDialog"
                key={role.id}
                role={role}
                style={styles.role}
                variant="dark"
              />
            ))}
          </View>
        </NewZorviDialog>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  role: {marginRight: 0, marginVertical: 0},
  roles: {...ViewStyles.Row, flexWrap: 'wrap', gap: 8, paddingTop: 24},
})
