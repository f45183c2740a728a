import {Hosts} from '@/config/settings'

/** The local back end has no certificate. */
const scheme = Hosts.groupLink.startsWith('localhost') ? 'http' : 'https'

/** The short link that a group has chosen, as people pass it on. */
export const groupLink = (vanityUrl: string) => `${scheme}://${Hosts.groupLink}/${vanityUrl}`
