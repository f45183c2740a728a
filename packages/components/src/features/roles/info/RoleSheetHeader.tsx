import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import type {RoleDetails, RoleRecord} from '@/model/roles/roleRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NamedIcon} from '@/ui/icons/NamedIcon'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {PrivateBadge} from '../pills/PrivateBadge'
import {PerkTag} from './PerkTag'
import {listPerks, listPermissions} from './rolePerks'

type RoleSheetHeaderProps = {
  button: ReactNode
  details: RoleDetails | null | undefined
  memberCount: number
  role: RoleRecord
}

/** The role's name, description, perks and permissions. */
export function RoleSheetHeader({button, details, memberCount, role}: RoleSheetHeaderProps) {
  const {t} = useTranslation()
  const perks = listPerks(role, details)
  const planNames = (details?.grantedByMembershipPlans ?? []).flatMap(
    ({planName}) => planName || [],
  )
  return (
    <View style={styles.header}>
      <View style={styles.title}>
        <NamedIcon name={role.icon} size={18} />
        <ZorviTypography role="heading" style={styles.name}>
          {role.name}
        </ZorviTypography>
        <PrivateBadge visible={role.secret} />
        {button}
      </View>
      {role.description ? <ZorviTypography>{role.description}</ZorviTypography> : null}
      {perks.length > 0 && (
        <View style={styles.section}>
          <Label>{t('roles:exclusiveAccess')}</Label>
          <View style={styles.perks} testID={TestId.MemberRoles_PerkTagContainer}>
            {perks.map(({Icon, text}) => (
              <PerkTag Icon={Icon} key={text} text={text} />
            ))}
          </View>
        </View>
      )}
      <Lines label={t('adminSettings:permissions')} lines={listPermissions(role)} />
      <Lines label={t('adminSettings:membershipTiers')} lines={planNames} />
      {memberCount > 0 && <Label>{`${t('shared:members')} · ${memberCount}`}</Label>}
    </View>
  )
}

const Label = ({children}: {children: string}) => (
  <ZorviTypography color={NewPalette.grey[950]} variant="body2-semibold">
    {children}
  </ZorviTypography>
)

function Lines({label, lines}: {label: string; lines: readonly string[]}) {
  if (lines.length === 0) return null
  return (
    <View style={styles.section}>
      <Label>{label}</Label>
      <View style={styles.lines}>
        {lines.map(line => (
          <ZorviTypography key={line}>{line}</ZorviTypography>
        ))}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  header: {gap: StyleConstants.SPACING, paddingBottom: 4},
  lines: {
    borderLeftColor: NewPalette.grey[200],
    borderLeftWidth: 1,
    gap: 4,
    paddingLeft: StyleConstants.SPACING,
  },
  name: {...TextStyles.body0, ...TextStyles[600], flex: 1},
  perks: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
  section: {gap: 8},
  title: {...ViewStyles.Row, gap: 8},
})
