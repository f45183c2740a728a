import {useState} from 'react'
import {View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {Confetti} from '@/ui/overlays/Confetti'
import {TestId} from '@/ui/testIds/TestId'
import {PaidMembershipSettings} from './PaidMembershipSettings'

export const PaidMembershipSettingsScreenUiState = {IDLE: 0, LAUNCH_COMPLETE: 1} as const
type UiState =
  (typeof PaidMembershipSettingsScreenUiState)[keyof typeof PaidMembershipSettingsScreenUiState]
const {IDLE, LAUNCH_COMPLETE} = PaidMembershipSettingsScreenUiState

/** Lets leaders configure and launch paid membership. */
export function PaidMembershipSettingsScreen() {
  const {t} = useTranslation()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [uiState, setUiState] = useState<UiState>(IDLE)
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton testID={TestId.MembershipTierEdit_Back} />}
        title={t('memberships:membershipTiers')}
        underline
      />
      <PaidMembershipSettings onLaunch={() => setUiState(LAUNCH_COMPLETE)} />
      <Confetti visible={uiState === LAUNCH_COMPLETE && !ANIMATIONS_DISABLED} />
    </View>
  )
}
