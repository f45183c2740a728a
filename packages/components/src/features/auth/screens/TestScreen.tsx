import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {TriggerStoreError} from '@/model/store/uiActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {StyleConstants} from '@/ui/look/styleConstants'

/** For end-to-end tests: triggers errors to test how the app handles them. */
export function TestScreen() {
  const dispatch = useAppDispatch()
  const [isFailing, setIsFailing] = useState(false)
  if (isFailing) throw new Error('Render error on request')
  return (
    <View style={[SharedStyles.screenContainer, styles.buttons]}>
      <NewZorviButton label="Render error" onPress={() => setIsFailing(true)} />
      <NewZorviButton label="Store error" onPress={() => dispatch(TriggerStoreError())} />
    </View>
  )
}

const styles = StyleSheet.create({
  buttons: {
    gap: StyleConstants.SPACING,
    justifyContent: 'center',
    padding: StyleConstants.SPACING,
  },
})
