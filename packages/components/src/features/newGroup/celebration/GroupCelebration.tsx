import {useEffect, useEffectEvent, useState} from 'react'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useTranslation} from '@/translations/useTranslation'
import {PureNewGroupCongratulationsModal} from './PureNewGroupCongratulationsModal'

export type CelebrationProps = {
  /** Called after the celebration has disappeared, or if it can't be shown. */
  onClosed: () => void
  onDismiss: () => void
  onPress: () => void
  visible: boolean
}

type GroupCelebrationProps = CelebrationProps & {
  buttonLabel: string
  communityId: string
  textKey: 'groupDiscovery:celebration.added' | 'groupDiscovery:celebration.invited'
}

/** How long a celebration waits for its group's profile before it is skipped, in milliseconds. */
const profileTimeout = 10_000

export function GroupCelebration({communityId, textKey, ...modal}: GroupCelebrationProps) {
  const {t} = useTranslation()
  const profile = useCommunityProfile(communityId)
  const isShown = modal.visible && profile !== null
  const [wasShown, setWasShown] = useState(isShown)
  if (isShown && !wasShown) setWasShown(true)

  const skip = useEffectEvent(modal.onClosed)
  useEffect(() => {
    if (wasShown) return undefined
    const timer = setTimeout(() => skip(), modal.visible ? profileTimeout : 0)
    return () => clearTimeout(timer)
  }, [modal.visible, wasShown])

  return (
    <PureNewGroupCongratulationsModal
      {...modal}
      heroImageUrl={profile?.heroImageUrl}
      line1={t('groupDiscovery:celebration.congratulations')}
      line2={t(textKey, {name: profile?.communityName ?? ''})}
      visible={isShown}
    />
  )
}
