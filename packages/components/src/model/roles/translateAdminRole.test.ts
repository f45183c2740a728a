import english from '@/translations/english.json'
import japanese from '@/translations/japanese.json'
import {startTranslations} from '@/translations/startTranslations'
import {translateAdminRole} from './translateAdminRole'

beforeAll(startTranslations)

it.each([
  ['admin', japanese.permissions.adminName, english.permissions.adminName],
  ['custom', '管理者', '管理者'],
] as const)('shows members the %s role %s as %s', (roleType, name, expected) =>
  expect(translateAdminRole({id: 'r1', name, roleType}).name).toBe(expected),
)
