import {useIsFocused} from '@react-navigation/native'
import {useEffect, useEffectEvent} from 'react'
import {useReopenFormGroup} from '@/model/groups/useReopenFormGroup'

/**
 * For a group's settings, which are for the active one. "Discover" stays open when a notification opens another
 * group, so this reopens the settings' group when the user returns to them.
 */
export function ReopenGroupOnReturn() {
  const isFocused = useIsFocused()
  const reopenFormGroup = useReopenFormGroup()
  const reopenGroup = useEffectEvent(() => void reopenFormGroup())
  useEffect(() => {
    if (isFocused) reopenGroup()
  }, [isFocused])
  return null
}
