import {useContext, useState} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {selectUserInteractionsLoaded} from '@/model/analytics/userEventsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {ReorderContext} from './ReorderContext'

/** Whether a tip comes with what it stands above: later it waits until nobody looks, and pushes nothing. */
const useIsInTime = (isAwaited: boolean) => {
  const isKnown = useSelector(selectUserInteractionsLoaded)
  const isInView = useContext(ScreenInViewContext)
  const [isInTime, setIsInTime] = useState<boolean>()
  if (isAwaited && isInTime === undefined) setIsInTime(isKnown)
  if (isInTime === false && isKnown && !isInView) setIsInTime(true)
  return isInTime === true
}

/** Tells that items can be reordered, until the user has done it once. */
export function ReorderPrompt({style}: {style?: StyleProp<ViewStyle>}) {
  const {t} = useTranslation()
  const {enabled, userInteractionId} = useContext(ReorderContext)
  const isInTime = useIsInTime(enabled)
  return (
    <DismissableTip
      enabled={enabled && isInTime}
      style={style}
      text={t('shared:reorderPromptText')}
      userInteractionId={userInteractionId}
    />
  )
}
