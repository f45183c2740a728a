import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useTranslation} from '@/translations/useTranslation'
import {FlowTopNav} from '@/ui/flow/FlowTopNav'

type JoinTopNavProps = {communityProfile: CommunityProfileRecord | null; onDismiss: () => void}

/** The top bar before the steps of joining a group, while the user signs in or their data loads. */
export function JoinTopNav({communityProfile, onDismiss}: JoinTopNavProps) {
  const {t} = useTranslation()
  return (
    <FlowTopNav
      backButton={false}
      entityImageUrl={communityProfile?.heroImageUrl}
      entityName={communityProfile?.communityName}
      onDismiss={onDismiss}
      title={t('groupDiscovery:joinGroup')}
    />
  )
}
