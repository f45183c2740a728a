import type {Ref} from 'react'
import {type HostInstance, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'

type SaveAtBottomProps = {
  busy: boolean
  onPress: () => void
  /** Anchors snackbars above the button, so that they don't cover it. */
  ref: Ref<HostInstance>
  testID?: string
}

export function SaveAtBottom({busy, onPress, ref, testID}: SaveAtBottomProps) {
  const {t} = useTranslation()
  return (
    <>
      <View style={{flex: 1}} />
      <View ref={ref}>
        <NewZorviButton
          busy={busy}
          label={t('shared:save')}
          onPress={onPress}
          size="large"
          testID={testID}
        />
      </View>
    </>
  )
}
