import {useScrollToTop} from '@react-navigation/native'
import {useRef} from 'react'
import type {FlatList} from 'react-native'
import type {FeedRow} from './feedRows'
import {GroupFeed} from './GroupFeed'

/** The group's recent activity. */
export function GroupFeedScreen() {
  const list = useRef<FlatList<FeedRow>>(null)
  useScrollToTop(list)
  return <GroupFeed ref={list} />
}
