import {type ReactNode, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ExperimentFlagsReset} from '@/model/analytics/experiments/experimentsSlice'
import {ClearE2ETestReset} from '@/model/store/uiActions'
import {selectResetForE2ETest} from '@/model/store/uiSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** Unmounts and remounts the whole app when an end-to-end test requests a reset. */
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
