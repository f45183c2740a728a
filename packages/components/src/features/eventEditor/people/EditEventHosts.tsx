import Search from 'lucide-react-native/icons/search'
import {useContext} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {SortByFullName} from '@/model/members/memberOrder'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {Avatar} from '@/ui/people/Avatar'
import {useDeletedAccountName} from '@/ui/people/useDeletedAccountName'
import {useUserProfiles} from '@/ui/people/useUserProfiles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {SectionIntro} from '../SectionIntro'
import {ChosenChip} from './ChosenChip'
import {HostPicker} from './HostPicker'

type EditEventHostsProps = {
  hostUserIds: readonly string[]
  onChange: (hostUserIds: readonly string[]) => void
}

export function EditEventHosts({hostUserIds, onChange}: EditEventHostsProps) {
  const {communityId} = useContext(CommunityContext)
  const {t} = useTranslation()
  const [isOpen, open, close] = useZorviDialogState()
  const profiles = useUserProfiles(hostUserIds)
  const sorted = hostUserIds.toSorted((one, other) =>
    SortByFullName(profiles[one], profiles[other]),
  )
  const remove = (removed: string) => onChange(hostUserIds.filter(id => id !== removed))
  return (
    <View style={styles.field}>
      <SectionIntro help={t('events:hostsHelperText')} title={t('events:hosts')} />
      {sorted.length > 0 ? (
        <View style={styles.chips}>
          <AnimatedRows keyOf={userId => userId} rows={sorted}>
            {userId => (
              <HostChip
                name={profiles[userId]?.fullName}
                onRemove={() => remove(userId)}
                userId={userId}
              />
            )}
          </AnimatedRows>
        </View>
      ) : (
        <ZorviTypography>{t('events:hostHelperText')}</ZorviTypography>
      )}
      <NewZorviTextInput
        LeftIcon={Search}
        onPress={() => {
          Keyboard.dismiss()
          open()
        }}
        placeholder={t('events:addHosts')}
        presentationOnly
        testID="EditEvent_AddHosts"
      />
      <NativeModal closeButton onDismiss={close} title={t('events:addHosts')} visible={isOpen}>
        {isOpen && (
          <HostPicker
            communityId={communityId}
            hostUserIds={sorted}
            onAdd={userId => onChange([...new Set([...hostUserIds, userId])])}
            onRemove={remove}
          />
        )}
      </NativeModal>
    </View>
  )
}

type HostChipProps = {name?: string; onRemove: () => void; userId: string}

function HostChip({name, onRemove, userId}: HostChipProps) {
  const deletedAccountName = useDeletedAccountName(userId)
  const {t} = useTranslation()
  return (
    <ChosenChip
      caption={t('events:host')}
      name={name || deletedAccountName}
      onRemove={onRemove}
      picture={<Avatar size={40} userId={userId} />}
    />
  )
}

const styles = StyleSheet.create({
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
  field: {gap: 8},
})
