import {localTime} from '../events/clock.ts'
import {zoneOfGroup} from '../mailing/mailableMembers.ts'
import type {World} from '../World.ts'
import {changeMember} from './membership.ts'

type Counted = Record<string, {metrics?: {currentMonthEventAttendanceCount?: number}}>

/** What members attended this month is counted anew each month; run it as often as you like. */
export function startNewMonths({database}: World, now = Date.now()) {
  for (const groupId of Object.keys(database.read<object>('communities') ?? {})) {
    const month = localTime(now, zoneOfGroup(database, groupId))
      .toPlainDate()
      .toString()
      .slice(0, 7)
    const path = `countedMonths/${groupId}`
    const counted = database.read(path)
    if (counted === month) continue
    database.write({[path]: month})
    if (counted === null) continue
    const members = database.read<Counted>(`communityMembers/${groupId}`) ?? {}
    for (const [userId, {metrics}] of Object.entries(members)) {
      if (!metrics?.currentMonthEventAttendanceCount) continue
      changeMember(database, groupId, userId, {'metrics/currentMonthEventAttendanceCount': 0})
    }
  }
}
