import {View} from 'react-native'
import type {NetworkRecord} from '@/model/auth/settings/userSettingsRecord'
import {useTranslation} from '@/translations/useTranslation'
import {DropDownMenu} from '@/ui/choices/DropDownMenu'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type AudienceMenuProps = {
  /** '' for the group itself. */
  networkId: string
  networks: Readonly<Record<string, NetworkRecord>>
  onChange: (networkId: string) => void
}

/** Selects who can view an item: the group, or all groups of a network. Hidden if there are no networks. */
export function AudienceMenu({networkId, networks, onChange}: AudienceMenuProps) {
  const {t} = useTranslation()
  const entries = Object.entries(networks)
  if (entries.length === 0) return null
  const choices: [id: string, label: string][] = [
    ['', t('benefits:defaultAudienceLabel')],
    ...entries.map(([id, {visibleName = ''}]) => [id, visibleName] as [string, string]),
  ]
  return (
    <View style={{gap: 8}}>
      <ZorviTypography variant="body1-medium">{t('benefits:whoCanView')}</ZorviTypography>
      <DropDownMenu
        items={choices.map(([id, label]) => ({
          icon: 'account-multiple',
          key: id || 'current',
          label,
          onPress: () => onChange(id),
        }))}
        title={t('benefits:whoCanView')}
        value={networkId || 'current'}
      />
    </View>
  )
}
