import {useScrollToTop} from '@react-navigation/native'
import type {FlashListRef} from '@shopify/flash-list'
import {useRef} from 'react'
import type {FeedRow} from './feedRows'
import {GroupFeed} from './GroupFeed'

/** What has lately happened in the group. */
export function GroupFeedScreen() {
  const list = useRef<FlashListRef<FeedRow>>(null)
  useScrollToTop(list)
  return <GroupFeed ref={list} />
}
