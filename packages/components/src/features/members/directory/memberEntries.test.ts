import {groupByRole, listEntries} from './memberEntries'

const people = [{fullName: 'B', id: 'b'}, {fullName: 'No id'}, {fullName: 'A', id: 'a'}]

it('lists members below their section header, and omits empty sections and collapsed members', () => {
  const entries = listEntries(
    [
      {id: 'hosts', label: 'Hosts', people, section: 'role-members'},
      {id: 'helpers', label: 'Helpers', people: [], section: 'role-members'},
      {id: 'inactive', label: 'Hidden', people, section: 'inactive'},
    ],
    {inactive: true},
  )
  const shown = entries.map(entry =>
    entry.itemType === 'header'
      ? `${entry.label} (${entry.count})`
      : `${entry.roleId} ${entry.member.id} ${entry.sectionIndex}`,
  )
  expect(shown).toEqual(['Hosts (3)', 'hosts b 0', 'hosts a 2', 'Hidden (3)'])
})

it('lists the loaded members of each public role by name, and omits secret roles', () => {
  const assignments = {helpers: {memberUserIds: ['a']}, hosts: {memberUserIds: ['b', 'gone', 'a']}}
  const members = {a: {fullName: 'A', id: 'a'}, b: {fullName: 'B', id: 'b'}}
  const groups = groupByRole([{id: 'helpers', secret: true}, {id: 'hosts'}], assignments, members)
  expect(groups.map(({members: holders, role}) => [role.id, holders.map(({id}) => id)])).toEqual([
    ['hosts', ['a', 'b']],
  ])
})
