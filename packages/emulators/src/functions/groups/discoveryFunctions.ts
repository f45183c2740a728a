import {FunctionError} from '../../FunctionError.ts'
import {readDiscoveryFeed} from '../../records/discovery.ts'
import {readGroup} from '../../records/groups.ts'
import {findSamplePlace} from '../../samples/samplePlaces.ts'
import {requirePerson} from '../callable.ts'
import type {Callables} from '../callable.ts'

type Position = {lat: number; long: number}

const maxDistanceInKilometres = 80
const radians = (degrees: number) => (degrees * Math.PI) / 180

/** The distance on the earth's surface, by the haversine formula. */
const measureKilometres = (from: Position, to: Position) => {
  const haversine =
    Math.sin(radians(to.lat - from.lat) / 2) ** 2 +
    Math.cos(radians(from.lat)) *
      Math.cos(radians(to.lat)) *
      Math.sin(radians(to.long - from.long) / 2) ** 2
  return 2 * 6371 * Math.asin(Math.sqrt(haversine))
}

export const discoveryFunctions = {
  /** Groups have no coordinates, so this uses those of their location name. */
  'groupDiscovery-fetchGroupsByLocation': ({lat, long}, {world: {database}}) => {
    if (typeof lat !== 'number' || typeof long !== 'number') {
      throw new FunctionError('invalid-argument', '"lat" and "long" are required')
    }
    const publicIds = Object.keys(
      database.read<Record<string, object>>('communitySearchIndex') ?? {},
    )
    const results = publicIds
      .flatMap(communityId => {
        const place = findSamplePlace(readGroup(database, communityId)?.locationName ?? '')
        return place ? [{communityId, kilometres: measureKilometres({lat, long}, place)}] : []
      })
      .filter(({kilometres}) => kilometres <= maxDistanceInKilometres)
      .toSorted((left, right) => left.kilometres - right.kilometres)
    return {results: results.map(({communityId}) => ({communityId}))}
  },
} satisfies Callables

export const discoveryFetchTypes = {
  discoveryFeed: (_, call) => {
    const {userId} = requirePerson(call)
    const feed = readDiscoveryFeed(call.world.database, userId)
    return {groups: feed.map(({firstContactJoinedAt: _, ...group}) => group)}
  },
} satisfies Callables
