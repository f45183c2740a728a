type City = {english: string; japanese: string; lat: number; long: number; reading: string}

const newYork: City = {
  english: 'New York',
  japanese: 'ニューヨーク',
  lat: 40.7,
  long: -74,
  reading: 'にゅーよーく',
}
const tokyo: City = {
  english: 'Tokyo',
  japanese: '東京都',
  lat: 35.68,
  long: 139.76,
  reading: 'とうきょうと',
}

/** Fictional locations for groups and for the location search. */
const placesByCity: [City, [id: string, english: string, japanese: string, reading: string][]][] = [
  [
    newYork,
    [
      ['old-ferry-pier', 'Old Ferry Pier', '旧フェリー桟橋', 'きゅうふぇりーさんばし'],
      ['lighthouse-point', 'Lighthouse Point', '灯台岬', 'とうだいみさき'],
      ['mill-lane-14', 'Mill Lane 14', 'ミルレーン14番地', 'みるれーん14ばんち'],
      ['kiln-street-studio', 'Kiln Street Studio', 'キルン通り工房', 'きるんどおりこうぼう'],
      ['cafe-marisol', 'Café Marisol', 'カフェ・マリソル', 'かふぇまりそる'],
    ],
  ],
  [
    tokyo,
    [
      ['central-library', 'Chuo Library', '中央図書館', 'ちゅうおうとしょかん'],
      ['sakurazaka-park', 'Sakurazaka Park', '桜坂公園', 'さくらざかこうえん'],
      ['tsukimi-bridge', 'Tsukimi Bridge', '月見橋', 'つきみばし'],
      ['minato-market', 'Minato Market Hall', 'みなと市場', 'みなといちば'],
      ['cafe-komorebi', 'Café Komorebi', '喫茶こもれび', 'きっさこもれび'],
    ],
  ],
]

export const samplePlaces = placesByCity.flatMap(([city, places]) =>
  places.map(([id, english, japanese, reading], index) => ({
    english: `${english}, ${city.english}`,
    id,
    japanese: `${city.japanese} ${japanese}`,
    lat: city.lat + index / 100,
    long: city.long + index / 100,
    names: [english, japanese],
    reading: `${city.reading} ${reading}`,
  })),
)

const cities = placesByCity.map(([{english, japanese, lat, long}]) => ({
  lat,
  long,
  names: [english, japanese.replace(/都$/, '')],
}))

/** Finds the sample place or, failing that, the city that an address contains. */
export function findSamplePlace(address: string) {
  const text = address.toLowerCase()
  return [...samplePlaces, ...cities].find(({names}) =>
    names.some(name => text.includes(name.toLowerCase())),
  )
}
