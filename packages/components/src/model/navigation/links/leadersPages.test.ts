import {groupOfLeadersPage} from './leadersPages'

it.each([
  ['/groupSettings/run/admin', 'run'],
  ['/groupSettings/run/membership/edit/gold?from=inbox', 'run'],
  ['/groupSettings/run', ''],
  ['/groupSettings/run/pages/add', ''],
  ['/topics/run', ''],
  ['', ''],
])('finds the group whose leaders have access to %s', (path, group) =>
  expect(groupOfLeadersPage(path)).toBe(group),
)
