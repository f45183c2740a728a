import type {World} from '../World.ts'
import {addSampleGroups} from './sampleGroups.ts'
import {samplePeople} from './samplePeople.ts'

/** Empties a world and writes the sample one, through the functions that the callables use. */
export function fillWorld(world: World) {
  world.clear()
  for (const person of Object.values(samplePeople)) {
    const {firstName, lastName, phoneNumber, userId} = person
    const email = 'email' in person ? person.email : undefined
    const plainPassword = 'password' in person ? person.password : undefined
    const fullName = `${firstName} ${lastName}`
    world.accounts.add({
      displayName: fullName,
      email,
      emailVerified: email !== undefined,
      phoneNumber,
      plainPassword,
      signsInByLink: email !== undefined && !plainPassword,
      userId,
    })
    world.database.write({
      [`userSettings/${userId}`]: {
        creationTimestamp: Date.now(),
        email,
        firstName,
        fullName,
        lastName,
        phoneNumber,
      },
    })
  }
  addSampleGroups(world)
}
