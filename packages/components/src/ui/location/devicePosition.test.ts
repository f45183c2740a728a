import {askForLocation, isLocationAllowed} from './devicePosition'

it('remembers that the location was allowed if the browser still reports "prompt"', async () => {
  let isDenied = false
  let state = 'prompt'
  const geolocation = {
    getCurrentPosition: (resolve: PositionCallback, reject: (error: {code: number}) => void) =>
      isDenied
        ? reject({code: 1})
        : resolve({coords: {latitude: 1, longitude: 2}} as GeolocationPosition),
  }
  const permissions = {query: async () => ({state})}
  Object.defineProperties(navigator, {
    geolocation: {value: geolocation},
    permissions: {value: permissions},
  })
  expect(await isLocationAllowed()).toBe(false)
  expect(await askForLocation()).toBe(true)
  expect(await isLocationAllowed()).toBe(true)
  // Blocked in the browser's settings, without a reload.
  state = 'denied'
  expect(await isLocationAllowed()).toBe(false)
  isDenied = true
  expect(await askForLocation()).toBe(false)
})
