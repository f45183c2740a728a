import {Hosts} from '@/config/settings'
import {readRecordLink} from './recordLinks'

const hosts = {DEEP_LINK_SCHEME: 'zorvi-beta', UNIVERSAL_LINK_HOST_NAMES: [Hosts.webBeta]}
const web = `https://${Hosts.webBeta}`

it.each([
  ['/events/run/e1?inviteId=i1', {path: '/events/run/e1?inviteId=i1'}],
  [`${web}/g/run`, {path: '/g/run'}],
  ['zorvi-beta:///g/run', {path: '/g/run'}],
  ['https://elsewhere.example/signout', {uri: 'https://elsewhere.example/signout'}],
  ['mailto:ann@elsewhere.example', {uri: 'mailto:ann@elsewhere.example'}],
  ['tel:+12025550101', {uri: 'tel:+12025550101'}],
  ['/signout', null],
  ['//signout/?now', null],
  ['/%73ignout', null],
  ['zorvi://signout', null],
  [`${web}/signout`, null],
  ['javascript:alert(1)', null],
  ['file:///etc/hosts', null],
  ['https://', null],
  ['https://tel:+12025550101', null],
  ['', null],
])('the stored link "%s" opens %j', (link, expected) => {
  expect(readRecordLink(link, hosts)).toEqual(expected)
})
