import {useScrollToTop} from '@react-navigation/native'
import type {FlashListRef} from '@shopify/flash-list'
import {useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '../../../ui/look/palette'
import {MobileTopNav} from '../../shell/bars/MobileTopNav'
import {useIsTabOpened} from '../../shell/useIsTabOpened'
import type {FeedRow} from './feedRows'
import {GroupFeed} from './GroupFeed'

/** What has lately happened in the group. */
export function GroupFeedScreen() {
  const isOpened = useIsTabOpened()
  const list = useRef<FlashListRef<FeedRow>>(null)
  useScrollToTop(list)
  return (
    <View style={styles.screen}>
      <MobileTopNav />
      {isOpened && <GroupFeed ref={list} />}
    </View>
  )
}

const styles = StyleSheet.create({screen: {backgroundColor: NewPalette.bg, flex: 1}})
