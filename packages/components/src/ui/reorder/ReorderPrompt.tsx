import {useContext, useState} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {selectUserInteractionsLoaded} from '@/model/analytics/userEventsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {ReorderContext} from './ReorderContext'

/**
 * Whether a tip can appear without moving visible content: when the list first shows, or later while the
 * screen isn't focused.
 */
const useCanAppear = (isEnabled: boolean) => {
  const isKnown = useSelector(selectUserInteractionsLoaded)
  const isInView = useContext(ScreenInViewContext)
  const [canAppear, setCanAppear] = useState<boolean>()
  if (isEnabled && canAppear === undefined) setCanAppear(isKnown)
  if (canAppear === false && isKnown && !isInView) setCanAppear(true)
  return canAppear === true
}

/** Explains that items can be reordered, until the user has done it once. */
export function ReorderPrompt({style}: {style?: StyleProp<ViewStyle>}) {
  const {t} = useTranslation()
  const {enabled, userInteractionId} = useContext(ReorderContext)
  const canAppear = useCanAppear(enabled)
  return (
    <DismissableTip
      enabled={enabled && canAppear}
      style={style}
      text={t('shared:reorderPromptText')}
      userInteractionId={userInteractionId}
    />
  )
}
