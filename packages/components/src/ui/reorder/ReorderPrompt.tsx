import {useContext} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {DismissableTip} from '@/ui/tips/DismissableTip'
import {ReorderContext} from './ReorderContext'

/** Tells that items can be reordered, until the user has done it once. */
export function ReorderPrompt({style}: {style?: StyleProp<ViewStyle>}) {
  const {t} = useTranslation()
  const {enabled, userInteractionId} = useContext(ReorderContext)
  return (
    <DismissableTip
      enabled={enabled}
      style={style}
      text={t('shared:reorderPromptText')}
      userInteractionId={userInteractionId}
    />
  )
}
