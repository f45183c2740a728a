import {useContext, useState} from 'react'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {buildRows, type ThreadRow} from '../list/rows'
import type {ThreadListItem} from '../list/threadListItems'
import {useInitialLastRead} from './reading/useInitialLastRead'

/** The rows of the loaded items. Unchanged rows keep their identity. */
export const useThreadRows = (items: readonly ThreadListItem[]) => {
  const {userId} = useContext(ChatScreenContext)
  const lastRead = useInitialLastRead()
  const build = (previousRows?: readonly ThreadRow[]) => ({
    items,
    lastRead,
    rows: buildRows(items, {lastRead, userId}, previousRows),
  })
  const [built, setBuilt] = useState(() => build())
  if (built.items === items && built.lastRead === lastRead) return built.rows
  const next = build(built.rows)
  setBuilt(next)
  return next.rows
}
