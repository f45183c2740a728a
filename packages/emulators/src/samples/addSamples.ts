import type {World} from '../World.ts'
import {addGroupsToDiscover} from './groupsToDiscover.ts'
import {portraitPath} from './pictures/sampleImages.ts'
import {addSampleChats} from './sampleChats.ts'
import {addSampleContacts} from './sampleContacts.ts'
import {addSampleContent} from './sampleContent.ts'
import {addSampleEvents} from './sampleEvents.ts'
import {addSampleGroups} from './sampleGroups.ts'
import {addMemberSamples} from './sampleMembers.ts'
import {addNeighbours} from './sampleNeighbours.ts'
import {addSampleNews} from './sampleNews.ts'
import {addPaidGroups} from './samplePaidGroups.ts'
import {addPaidMembers} from './samplePaidMembers.ts'
import {addPaymentHistory} from './samplePayments.ts'
import {samplePeople} from './samplePeople.ts'
import {addSamplePhotos} from './samplePhotos.ts'

/** Replaces all data by the sample data, which is created with the functions that callables use. */
export const addSamples = (world: World) => world.journal.runTransaction(() => fill(world))

function fill(world: World) {
  world.clear()
  for (const [index, person] of Object.values(samplePeople).entries()) {
    const {firstName, lastName, phoneNumber, userId} = person
    const email = 'email' in person ? person.email : undefined
    const plainPassword = 'password' in person ? person.password : undefined
    const bio = 'bio' in person ? person.bio : undefined
    const photoPath = 'look' in person ? portraitPath(person.look, index + 2) : undefined
    const fullName = `${firstName} ${lastName}`
    world.accounts.add({
      displayName: fullName,
      email,
      phoneNumber,
      plainPassword,
      userId,
    })
    world.database.write({
      [`userSettings/${userId}`]: {
        bio,
        creationTimestamp: Date.now(),
        email,
        firstName,
        fullName,
        lastName,
        phoneNumber,
        profilePhotos: photoPath && {main: {order: 1, url: world.storageOrigin + photoPath}},
      },
    })
  }
  addNeighbours(world)
  addSampleGroups(world)
  addPaidGroups(world)
  addPaidMembers(world)
  addMemberSamples(world)
  addPaymentHistory(world)
  addSampleEvents(world)
  addSamplePhotos(world)
  addSampleChats(world)
  addGroupsToDiscover(world)
  addSampleContacts(world, samplePeople.visitor.userId)
  addSampleContent(world)
  addSampleNews(world)
}
