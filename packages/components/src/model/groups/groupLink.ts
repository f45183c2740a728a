import {Hosts} from '@/config/settings'

/** The local back end has no TLS certificate. */
const scheme = Hosts.groupLink.startsWith('localhost') ? 'http' : 'https'

/** The short link with the name that the group has chosen. */
export const groupLink = (vanityUrl: string) => `${scheme}://${Hosts.groupLink}/${vanityUrl}`
