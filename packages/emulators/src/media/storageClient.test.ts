import {
  connectStorageEmulator,
  getBytes,
  getMetadata,
  getStorage,
  listAll,
  ref as fileRef,
  uploadBytes,
  uploadBytesResumable,
} from 'firebase/storage'
import {emulators, signInAs, withBackEnd} from '../testBackEnd.ts'
import {samplePeople} from '../samples/samplePeople.ts'

withBackEnd()

const {member} = samplePeople

it('stores single-request and resumable uploads unchanged', async () => {
  const {app} = await signInAs(member.userId)
  const storage = getStorage(app)
  connectStorageEmulator(storage, '127.0.0.1', emulators.ports.storage)
  const bytes = Uint8Array.from({length: 700_000}, (_, index) => (index * 7) % 256)
  const folder = 'uploads/communityPhotos/sample-runners'
  const small = fileRef(storage, `${folder}/a b.png`)
  const metadata = {contentType: 'image/png', customMetadata: {height: '10'}}
  await uploadBytes(small, bytes.subarray(0, 999), metadata)
  await uploadBytesResumable(fileRef(storage, `${folder}/deep/large.bin`), bytes)
  expect(Buffer.from(await getBytes(small))).toEqual(Buffer.from(bytes.subarray(0, 999)))
  const large = await getBytes(fileRef(storage, `${folder}/deep/large.bin`))
  expect(Buffer.compare(Buffer.from(large), Buffer.from(bytes))).toBe(0)
  expect(await getMetadata(small)).toMatchObject({...metadata, size: 999})
  const {items, prefixes} = await listAll(fileRef(storage, folder))
  expect([items.map(item => item.name), prefixes.map(item => item.name)]).toEqual([
    ['a b.png'],
    ['deep'],
  ])
  // Listing would reveal the URLs of all users' pictures.
  await expect(listAll(fileRef(storage, 'avatars'))).rejects.toThrow('permission')
})
