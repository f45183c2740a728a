import {drawPng, type Picture} from '../pictures.ts'
import type {World} from '../World.ts'
import {drawSampleImage} from '../samples/pictures/sampleImages.ts'
import {findFile} from './storedFiles.ts'

/** A picture by the address that the app shows it under; null for any other place. */
export async function loadPicture(world: World, address: string): Promise<Picture | null> {
  if (!address.startsWith(`${world.storageOrigin}/`)) return null
  const {pathname, searchParams} = new URL(address)
  const sample = drawSampleImage(pathname)
  if (sample) return drawPng(sample, 1200)
  const [, bucket = '', name = ''] = /\/v0\/b\/([^/]+)\/o\/(.+)$/.exec(pathname) ?? []
  const file = findFile(world, bucket, decodeURIComponent(name))
  // Otherwise a card would show what its maker may not see.
  return file && file.token === searchParams.get('token') ? file : null
}
