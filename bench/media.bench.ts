/*
 * Measures two things about a group's photo album in the running app: whether opening it takes
 * longer with 10,000 photos than with 100, and how many bytes its first tiles download. For the
 * times, copies of one sample record go straight into the database. For the bytes, generated
 * photos are stored as uploaded files together with their metadata, and the responses of a new
 * page are added up. The steps run one after another because they share one group and its database
 * paths.
 */
import type {Page} from 'playwright-core'
import {compareTimes, median, type Ratio} from './ratio.ts'
import {withApp} from './withApp.ts'

export {prepare} from './withApp.ts'

const groupId = 'sample-runners'
const tileCount = 18

/** A photo with a lot of detail, which makes its file large. */
const takePhoto = async (seed: number) => {
  // The noise is made at 800 x 600 and enlarged five times to 4000 x 3000, which gives 12
  // megapixels. The seed shifts the brightness, so the photos differ from each other.
  const {default: sharp} = await import('sharp')
  const noise = {mean: 100 + seed, sigma: 40, type: 'gaussian'} as const
  const detail = {background: 'grey', channels: 3, height: 600, noise, width: 800} as const
  const noisyPicture = await sharp({create: detail}).png().toBuffer()
  return sharp(noisyPicture).resize(4000, 3000).jpeg({quality: 90}).toBuffer()
}

/** Time from opening the link until the album shows its first photo, in a running app. */
const openAlbum = async (page: Page) => {
  const start = performance.now()
  // pushState alone doesn't fire popstate, so the event is sent by hand to tell the running app
  // about the new address without loading the page again.
  await page.evaluate(address => {
    history.pushState(null, '', address)
    dispatchEvent(new PopStateEvent('popstate'))
  }, `/groupSettings/${groupId}/album/all`)
  await page.getByTestId('album-photo-1').waitFor()
  const time = performance.now() - start
  // Going back isn't part of the time. Waiting until the photo is gone matters for the next call,
  // which would otherwise find the old photo at once.
  await page.getByTestId('back-button').last().click()
  await page.getByTestId('album-photo-1').waitFor({state: 'detached'})
  return time
}

export const measure = () =>
  withApp(async (app): Promise<Ratio[]> => {
    const {world} = app
    // Read before addPhotos writes to the same path. The copies take over all fields of this
    // record except the id and the timestamp.
    const [sample] = Object.values(world.database.read<object>(`communityPhotos/${groupId}`) ?? {})

    const addPhotos = (count: number) => {
      // Puts all timestamps in the past, one millisecond apart: 100 photos lie between 100 ms and
      // 1 ms ago. The album and the photo records get the same values.
      const now = Date.now() - count
      const ids = Array.from({length: count}, (_, index) => `photo-${index}`)
      const media = ids.map((photoId, index) => {
        const creationTimestamp = now + index
        return [photoId, {...sample, creationTimestamp, photoId}]
      })
      world.database.write({
        [`communityPhotoAlbums/${groupId}/all/photos`]: Object.fromEntries(
          ids.map((photoId, index) => [photoId, now + index]),
        ),
        [`communityPhotos/${groupId}`]: Object.fromEntries(media),
      })
    }
    const timeAlbum = async (count: number) => {
      addPhotos(count)
      const page = await app.openPhone(`/groupSettings/${groupId}`, {
        signedInAs: '+12025550101',
      })
      page.setDefaultTimeout(60_000)
      await page.getByTestId('GroupNav_Group').waitFor()
      // The Group tab keeps rendering for a while.
      await page.waitForTimeout(4000)
      // The first visit also loads the screen's code and data, so it isn't measured.
      await openAlbum(page)
      const times = [await openAlbum(page), await openAlbum(page), await openAlbum(page)]
      await page.context().close()
      return median(times)
    }

    const countBytes = async () => {
      const {storeFile} = await import('../packages/emulators/src/media/storedFiles.ts')
      const taken = Array.from({length: tileCount}, (_, index) => takePhoto(index))
      // The photos are made in parallel but stored in order, so the wait below can look for the
      // last one, real-17.
      for (const [index, bytes] of (await Promise.all(taken)).entries()) {
        const name = `uploads/communityPhotos/${groupId}/real-${index}.jpg`
        const file = {bucket: 'b', bytes, contentType: 'image/jpeg', name}
        storeFile(world, {...file, ownerId: 'sample-leader'})
        world.database.write({
          [`uploadMetadata/real-${index}`]: {
            refCommunityId: groupId,
            refOwnerId: 'sample-leader',
            refPhotoId: `real-${index}`,
            sourceHeight: 3000,
            sourceWidth: 4000,
            storageBucket: 'b',
            storagePath: name,
          },
        })
      }
      const isStored = () => world.database.read(`communityPhotos/${groupId}/real-${tileCount - 1}`)
      while (!isStored()) await new Promise(resolve => setTimeout(resolve, 100))
      const page = await app.openPhone(undefined, {signedInAs: '+12025550101'})
      const sizes: Promise<number>[] = []
      // Has to listen before the album opens, or early tiles would be missed. The array grows with
      // each response, while the sizes themselves are awaited at the end.
      page.on('response', response => {
        if (response.url().includes('real-')) sizes.push(response.body().then(({length}) => length))
      })
      await page.goto(new URL(`/groupSettings/${groupId}/album/all`, page.url()).href)
      while (sizes.length < tileCount) await page.waitForTimeout(100)
      return (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0)
    }

    const few = await timeAlbum(100)
    const many = await timeAlbum(10_000)
    addPhotos(10)
    const bytes = await countBytes()
    // The second ratio is a plain size in MB rather than a comparison: 850,000 bytes would give
    // 0.85 and the detail "850 kB".
    return [
      {
        ...compareTimes(many, few),
        atMost: 1.5,
        label: 'Opening an album with 10,000 photos, compared to 100',
      },
      {
        atMost: 1,
        detail: `${(bytes / 1000).toFixed(0)} kB`,
        ratio: bytes / 1_000_000,
        label: `Download size of the first ${tileCount} tiles in MB, for photos with 12 megapixels`,
      },
    ]
  })
