import {useDrawerStatus} from '@react-navigation/drawer'
import {useIsFocused} from '@react-navigation/native'
import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepPlace} from '@/ui/flow/useStepPosition'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'

/** The frame of every onboarding step but the last. */
export function OnboardingNavContainer(props: FramedStepProps) {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  const {hasWayBack, onBack} = useStepPlace(props.screen)
  const isFocused = useIsFocused()
  const isDrawerOpen = useDrawerStatus() === 'open'
  // From the first step the phone's back button opens the drawer, as on any first screen.
  useHardwareBack(isFocused && !isDrawerOpen && hasWayBack, onBack)
  return (
    <StepFrame
      {...props}
      entityImageUrl={communityProfile?.heroImageUrl}
      entityName={communityProfile?.communityName}
      title={t('newMemberOnboardings:joinGroup')}
    />
  )
}
