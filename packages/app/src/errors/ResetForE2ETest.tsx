import {ExperimentFlagsReset} from '@zorvi/components/src/model/analytics/experiments/experimentsSlice'
import {ClearE2ETestReset} from '@zorvi/components/src/model/store/uiActions'
import {selectResetForE2ETest} from '@zorvi/components/src/model/store/uiSelectors'
import {useAppDispatch} from '@zorvi/components/src/model/store/useAppDispatch'
import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'

/** Unmounts the whole app and mounts it afresh when an end-to-end test asks for a clean state. */
export function ResetForE2ETest({children}: {children: ReactNode}) {
  const dispatch = useAppDispatch()
  const isResetting = useSelector(selectResetForE2ETest)

  useEffect(() => {
    if (!isResetting) return
    dispatch(ExperimentFlagsReset({}))
    const timer = setTimeout(() => dispatch(ClearE2ETestReset()), 1)
    return () => clearTimeout(timer)
  }, [dispatch, isResetting])

  return isResetting ? <View style={styles.cover} /> : children
}

const styles = StyleSheet.create({cover: {backgroundColor: 'cyan', flex: 1}})
