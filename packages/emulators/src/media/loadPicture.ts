import {drawPng, type Picture} from '../pictures.ts'
import type {World} from '../World.ts'
import {drawSampleImage} from '../samples/pictures/sampleImages.ts'
import {findFile} from './storedFiles.ts'

/** Loads a picture by its URL in the app. Returns null for URLs of other servers. */
export async function loadPicture(world: World, address: string): Promise<Picture | null> {
  if (!address.startsWith(`${world.storageOrigin}/`)) return null
  const {pathname, searchParams} = new URL(address)
  const sample = drawSampleImage(pathname)
  if (sample) return drawPng(sample, 1200)
  const [, bucket = '', name = ''] = /\/v0\/b\/([^/]+)\/o\/(.+)$/.exec(pathname) ?? []
  const file = findFile(world, bucket, decodeURIComponent(name))
  // Without the token, a generated card could contain pictures that the user can't see.
  return file && file.token === searchParams.get('token') ? file : null
}
