import assert from 'node:assert/strict'
import {spawnSync} from 'node:child_process'
import {after, before, test} from 'node:test'
import type {Page, Route} from 'playwright-core'
import {drawPng, drawText} from '../packages/emulators/src/pictures.ts'
import {openApp} from './app.ts'

let app: Awaited<ReturnType<typeof openApp>>
before(async () => {
  app = await openApp()
})
after(() => app.close())

const leader = '+12025550101'
const member = '+12025550102'
const read = <Value>(path: string) => app.world.database.read<Value>(path)

const drawPhoto = async (name: string, colour: string) => {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 4 3"><path d="M0 0h4v3H0Z" fill="${colour}"/></svg>`
  const {bytes} = await drawPng(svg, 3000)
  return {buffer: bytes, mimeType: 'image/png', name}
}

/** Records a short video in the browser. */
const recordVideo = async (page: Page) => {
  const bytes = await page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    const brush = canvas.getContext('2d')
    const timer = setInterval(() => {
      if (brush) brush.fillStyle = `hsl(${performance.now() / 5}, 80%, 50%)`
      brush?.fillRect(0, 0, canvas.width, canvas.height)
    }, 40)
    const recorder = new MediaRecorder(canvas.captureStream(), {mimeType: 'video/mp4'})
    const parts: Blob[] = []
    // On a busy machine the first frames are late, and without frames the video would be empty.
    const hasBegun = new Promise<void>(resolve => {
      recorder.ondataavailable = ({data}) => {
        parts.push(data)
        if (data.size > 0) resolve()
      }
    })
    recorder.start(500)
    await hasBegun
    await new Promise(resolve => setTimeout(resolve, 1000))
    const isDone = new Promise(resolve => (recorder.onstop = resolve))
    recorder.stop()
    await isDone
    clearInterval(timer)
    return Array.from(new Uint8Array(await new Blob(parts).arrayBuffer()))
  })
  return {buffer: Buffer.from(bytes), mimeType: 'video/mp4', name: 'clip.mp4'}
}

const addMedia = async (page: Page, files: Awaited<ReturnType<typeof drawPhoto>>[]) => {
  const dialog = page.waitForEvent('filechooser')
  await page.getByRole('button', {name: 'Add Media'}).last().click()
  await (await dialog).setFiles(files)
}

test('group photos uploaded during a connection failure reach all members once', async () => {
  const album = '/groupSettings/sample-runners/album/all'
  const [mine, theirs] = await Promise.all([
    app.openPhone(album, {signedInAs: leader}),
    app.openPhone(album, {signedInAs: member, viewport: {height: 500, width: 390}}),
  ])
  await mine.getByText('10 photos').waitFor()
  const newest = theirs.getByTestId('album-photo-1')
  await newest.waitFor()
  const top = (await newest.boundingBox())?.y ?? -1
  assert.ok(top > 0, `The album opens ${top} above its newest photo`)
  const photos = await Promise.all([drawPhoto('a.png', 'teal'), drawPhoto('b.png', 'tomato')])
  await mine.context().setOffline(true)
  await addMedia(mine, photos)
  await mine.getByText('12 photos').waitFor()
  await mine.context().setOffline(false)
  await theirs.getByText('12 photos').waitFor()

  await newest.click()
  const download = theirs.waitForEvent('download')
  await theirs.getByRole('button', {name: 'Save'}).first().click()
  assert.match((await download).suggestedFilename(), /\.png$/)
  const ownerIds = Object.values(
    read<Record<string, {ownerId: string}>>('communityPhotos/sample-runners') ?? {},
  )
  assert.equal(ownerIds.length, 12)

  // A device with a fast clock can add the photos to another album.
  await theirs.clock.setSystemTime(Date.now() + 300_000)
  await theirs.goto(new URL(`${album}/add?targetAlbumId=sample-mornings`, theirs.url()).href)
  await newest.click()
  await theirs.getByRole('button', {name: 'Save'}).click()
  await theirs.getByText('Add 1 photo').waitFor({state: 'hidden'})
  const chosen = read<object>('communityPhotoAlbums/sample-runners/sample-mornings/photos')
  assert.equal(Object.keys(chosen ?? {}).length, 5)
})

test('a video in an event album plays in full screen and pauses when that closes', async () => {
  const page = await app.openPhone('/events/sample-runners/sample-now/media', {
    signedInAs: member,
  })
  await page.getByText('5 photos').waitFor()
  await addMedia(page, [await recordVideo(page)])
  await page.getByText('6 photos').waitFor()
  await page.getByRole('button', {name: 'Video'}).click()
  await page.getByRole('button', {name: 'Play'}).click()
  const isPaused = () => page.evaluate(() => document.querySelector('video')?.paused)
  await page.waitForFunction(() => document.fullscreenElement !== null)
  await page.waitForFunction(() => document.querySelector('video')?.paused === false)
  await page.evaluate(() => document.exitFullscreen())
  await page.getByRole('button', {name: 'Play'}).waitFor()
  assert.equal(await isPaused(), true)

  await page.getByRole('button', {name: 'Delete'}).click()
  await page.getByRole('button', {name: 'Delete'}).last().click()
  await page.getByText('Video deleted').waitFor()
  await page.getByTestId('back-button').last().click()
  await page.getByText('5 photos').waitFor()
})

test('going back from the album of a personal event returns to the event, then to My Events', async () => {
  const page = await app.openPhone('/myEvents', {signedInAs: member})
  await page.getByRole('button', {name: /Board Games/}).click()
  await page.waitForURL('**/myEvents/sample-personal')
  await addMedia(page, [await drawPhoto('game.png', 'teal')])
  await page.getByRole('button', {name: 'View all'}).click()
  await page.waitForURL('**/event/sample-personal/media')
  await page.getByTestId('back-button').last().click()
  await page.waitForURL('**/myEvents/sample-personal')
  await page.getByTestId('Event_Back').last().click()
  await page.waitForURL('**/myEvents')
})

test('the browser asks before it closes a page whose photos are still uploading', async () => {
  const page = await app.openPhone('/groupSettings/sample-runners/album/all', {signedInAs: leader})
  // The upload doesn't end.
  await page.route('**/v0/b/**', () => undefined)
  const upload = page.waitForRequest('**/v0/b/**')
  await addMedia(page, [await drawPhoto('pier.png', 'navy')])
  await upload
  const question = page.waitForEvent('dialog', {timeout: 10_000})
  await page.evaluate(() => void setTimeout(() => location.reload()))
  await (await question).dismiss()
})

const choosePhoto = async (page: Page) => {
  const dialog = page.waitForEvent('filechooser')
  await page.getByText('Upload photo').click()
  await (await dialog).setFiles([await drawPhoto('me.png', 'gold')])
  await page.getByTestId('EditableImage_Crop').click()
}

test('a page that is saved while its photo is uploading is published with the photo, unless the upload fails', async () => {
  const path = '/groupSettings/sample-runners/pages/add'
  const page = await app.openPhone(path, {signedInAs: leader})
  const saveDuringUpload = async (endUpload: (route: Route) => Promise<void>) => {
    const saving = Promise.withResolvers<void>()
    await page.route('**/v0/b/**', async route => {
      await saving.promise
      await endUpload(route)
    })
    const upload = page.waitForRequest('**/v0/b/**')
    await page.getByRole('button', {name: 'Add header photo'}).click()
    await choosePhoto(page)
    await upload
    await page.getByRole('button', {name: 'Save'}).first().click()
    saving.resolve()
  }
  await page.getByLabel('Title').fill('Winter routes')
  await saveDuringUpload(route => route.fulfill({status: 403}))
  await page.getByText('Failed to save document').waitFor()
  await page.getByRole('button', {exact: true, name: 'OK'}).click()
  await saveDuringUpload(route => route.continue())
  await page.getByRole('heading', {name: 'New Page'}).waitFor({state: 'detached'})
  const pages = read<Record<string, {heroImageUrl?: string; title: string}>>('documents')
  const stored = Object.values(pages ?? {}).find(({title}) => title === 'Winter routes')
  assert.match(stored?.heroImageUrl ?? '', /pages/)
})

test('a cropped profile photo is still shown after a reload', async () => {
  const page = await app.openPhone('/account/profile/edit', {signedInAs: leader})
  await page.getByRole('button', {name: /^Photo 1 of/}).click()
  await choosePhoto(page)
  const photo = page.locator('img[src*="avatars"]').first()
  await photo.waitFor({state: 'attached'})
  await page.reload()
  await photo.waitFor({state: 'attached'})
  const [width, height] = await photo.evaluate((image: HTMLImageElement) => [
    image.naturalWidth,
    image.naturalHeight,
  ])
  assert.equal(width, height)
})

/** `.ci/run` installs a font with emoji. */
const emojiFonts = spawnSync('fc-list', [':lang=und-zsye'])
const skip = emojiFonts.stdout?.length === 0 && 'No installed font contains emoji'

test('emoji on flyers are in colour', {skip}, async () => {
  const {bytes} = await drawText([{size: 60, text: 'Sunrise <3 & \v 🌅'}], 900)
  const page = await app.openPhone('/')
  const colours = await page.evaluate(
    async source => {
      const image = new Image()
      image.src = source
      await image.decode()
      const brush = new OffscreenCanvas(image.width, image.height).getContext('2d')!
      brush.drawImage(image, 0, 0)
      const {data} = brush.getImageData(0, 0, image.width, image.height)
      return data.filter((red, index) => index % 4 === 0 && red - data[index + 2]! > 50).length
    },
    `data:image/png;base64,${bytes.toString('base64')}`,
  )
  assert.ok(colours > 100)
})
