import {useContext, useState} from 'react'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {buildRows, type ThreadRow} from '../list/rows'
import type {ThreadListItem} from '../list/threadListItems'
import {useOpeningReadMark} from './reading/useOpeningReadMark'

/** The shown lines with what each says beyond its record; a line that says the same stays the same. */
export const useThreadRows = (items: readonly ThreadListItem[]) => {
  const {userId} = useContext(ChatScreenContext)
  const lastRead = useOpeningReadMark()
  const build = (former?: readonly ThreadRow[]) => ({
    items,
    lastRead,
    rows: buildRows(items, {lastRead, userId}, former),
  })
  const [built, setBuilt] = useState(() => build())
  if (built.items === items && built.lastRead === lastRead) return built.rows
  const next = build(built.rows)
  setBuilt(next)
  return next.rows
}
