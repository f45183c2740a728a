import {useEffect, useEffectEvent, useState} from 'react'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useTranslation} from '@/translations/useTranslation'
import {PureNewGroupCongratulationsModal} from './PureNewGroupCongratulationsModal'

export type CelebrationProps = {
  /** Nothing of it is left on the screen. */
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

/** How long a celebration waits for its group before the next one may come. */
const patience = 10_000

export function GroupCelebration({communityId, textKey, ...modal}: GroupCelebrationProps) {
  const {t} = useTranslation()
  const profile = useCommunityProfile(communityId)
  const isShown = modal.visible && profile !== null
  const [wasShown, setWasShown] = useState(isShown)
  if (isShown && !wasShown) setWasShown(true)

  const giveUp = useEffectEvent(modal.onClosed)
  useEffect(() => {
    if (wasShown) return undefined
    const timer = setTimeout(() => giveUp(), modal.visible ? patience : 0)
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
