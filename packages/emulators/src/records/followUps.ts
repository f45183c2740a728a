import type {Path} from '../database/Database.ts'
import type {World} from '../World.ts'
import {indexGroup, repeatGroupSettings} from './groups.ts'
import {repeatSettings} from './people.ts'

const personalFields = new Set([
  'avatar',
  'bio',
  'firstName',
  'fullName',
  'goals',
  'lastName',
  'profileLink',
  'profilePhotos',
])

/** What the back end does after a write, whoever wrote: it keeps the copies of a record in step. */
export function followUpWrites({database}: World) {
  database.onChange(paths => {
    const people = new Set<string>()
    const settings = new Set<string>()
    const profiles = new Set<string>()
    const withdrawn: Path[] = []
    for (const [area, id, field, key] of paths) {
      if (!id) continue
      if (area === 'userSettings') {
        if (!field || personalFields.has(field)) people.add(id)
        const request = field === 'prospectiveCommunities' && key && ['communityProspects', key, id]
        if (request && !database.get([area, id, field, key]) && database.get(request)) {
          withdrawn.push(request)
        }
      }
      if (area === 'communities' && (!field || field === 'name' || field === 'settings')) {
        settings.add(id)
      }
      if (area === 'communityProfiles') profiles.add(id)
    }
    if (people.size > 0) {
      database.write(Object.assign({}, ...[...people].map(id => repeatSettings(database, id))))
    }
    for (const groupId of settings) repeatGroupSettings(database, groupId)
    for (const groupId of profiles) indexGroup(database, groupId)
    if (withdrawn.length > 0) database.apply(withdrawn.map(path => [path, null]))
  })
}
