import {useContext} from 'react'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {type FramedStepProps, StepFrame} from '@/ui/flow/StepFrame'
import {useStepBackButton} from '@/ui/flow/useStepBackButton'

export function RequestToJoinNavContainer(props: FramedStepProps) {
  const {t} = useTranslation()
  const {communityProfile} = useContext(CommunityContext)
  useStepBackButton(props.screen, props)
  return (
    <StepFrame
      {...props}
      entityImageUrl={communityProfile?.heroImageUrl}
      entityName={communityProfile?.communityName}
      title={t('groupDiscovery:joinGroup')}
    />
  )
}
