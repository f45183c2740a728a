import {connect, withBackEnd} from '../testBackEnd.ts'

withBackEnd()

it.each([
  ['en-US', 'ferry', ['Old Ferry Pier']],
  ['en-US', 'cafe new', ['Café Marisol']],
  ['en-US', 'bergstubli zurich', ['Bergstübli']],
  ['ja-JP', '図書館', ['中央図書館']],
  ['ja-JP', 'サクラ', ['桜坂公園']],
  ['ja-JP', 'ferry', ['旧フェリー桟橋']],
  ['en-US', 'nowhere', []],
])('in %s, finds places by "%s"', async (locale, input, names) => {
  const {call} = connect()
  const search = {__context: {locale}, input}
  const answer = await call('location-fetchPlaceAutocompletions', search)
  const {places} = answer as {places: {label: string; placeId: string}[]}
  expect(places).toEqual(
    names.map(name => ({label: expect.stringContaining(name), placeId: expect.any(String)})),
  )
  for (const {label, placeId} of places) {
    const place = await call('location-fetchLocationFromPlaceId', {
      __context: {locale},
      placeId,
    })
    expect(place).toMatchObject({label, lat: expect.any(Number), long: expect.any(Number)})
  }
})
