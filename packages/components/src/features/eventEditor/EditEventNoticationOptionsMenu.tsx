import {StyleSheet, View} from 'react-native'
import {EventNotificationMode} from '@/model/events/EventNotificationMode'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviCheckbox} from '@/ui/choices/NewZorviCheckbox'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {TestId} from '@/ui/testIds/TestId'

type NotificationOptionsMenuProps = {
  busy?: boolean
  /** Whether the event is already published. */
  isEdit?: boolean
  /** The event has ended, so nobody is notified. */
  isOver?: boolean
  /** A personal event: there are no group members to notify. */
  isStandalone?: boolean
  movesFollowingDates?: boolean
  notificationMode: EventNotificationMode
  /** Only set if a date of a recurring event gets new times or another place. */
  onChangeMovesFollowingDates?: (movesFollowingDates: boolean) => void
  onChangeNotificationMode: (mode: EventNotificationMode) => void
  onDismiss: () => void
  onSave: () => void
  visible: boolean
}

/** Asks who should be notified, before an event is published or updated. */
export function EditEventNoticationOptionsMenu({
  busy = false,
  isEdit = false,
  isOver = false,
  isStandalone = false,
  movesFollowingDates = false,
  notificationMode,
  onChangeMovesFollowingDates,
  onChangeNotificationMode,
  onDismiss,
  onSave,
  visible,
}: NotificationOptionsMenuProps) {
  const {t} = useTranslation()
  const choices = [
    {label: t('events:silent'), mode: EventNotificationMode.SILENT},
    ...(isEdit || isStandalone
      ? [
          {
            label: t(
              isStandalone ? 'events:notifyRSVPedAndInvitedOnly' : 'events:notifyRSVPedOnly',
            ),
            mode: EventNotificationMode.RSVPED_ONLY,
          },
        ]
      : []),
    ...(isStandalone
      ? []
      : [{label: t('events:notifyAllMembers'), mode: EventNotificationMode.ALL_MEMBERS}]),
  ]
  return (
    <NewZorviDialog
      actions={null}
      body={t(isOver ? 'events:notifyNobody' : 'events:notifyMembersDescription')}
      onDismiss={onDismiss}
      title={t(isOver ? 'events:dateHasPassed' : 'events:notifyMembersTitle')}
      visible={visible}
    >
      <MarkSending isSending={busy} />
      <View style={styles.content}>
        {!isOver && (
          <View>
            {choices.map(({label, mode}) => (
              <NewZorviCheckbox
                checked={notificationMode === mode}
                key={mode}
                label={label}
                onPress={() => onChangeNotificationMode(mode)}
              />
            ))}
          </View>
        )}
        {onChangeMovesFollowingDates && (
          <SwitchControl
            onValue={onChangeMovesFollowingDates}
            style={styles.switch}
            testID="EditEvent_MoveFollowingDates"
            title={t('events:moveFollowingDates')}
            value={movesFollowingDates}
          />
        )}
        <NewZorviButton
          busy={busy}
          label={t(
            isOver || notificationMode === EventNotificationMode.SILENT
              ? 'shared:save'
              : 'events:saveAndNotify',
          )}
          onPress={onSave}
          size="medium"
          testID={TestId.EditEvent_Notify}
        />
        <NewZorviButton
          disabled={busy}
          label={t('shared:cancel')}
          mode="outlined"
          onPress={onDismiss}
          size="medium"
        />
      </View>
    </NewZorviDialog>
  )
}

const styles = StyleSheet.create({
  content: {gap: 12, marginTop: 12},
  switch: {padding: 8},
})
