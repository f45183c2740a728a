type City = {
  english: string
  japanese: string
  lat: number
  long: number
  names: string[]
  reading: string
}

const newYork: City = {
  english: '2 South Quay, New York, NY 10004, USA',
  japanese: 'アメリカ合衆国 〒10004 ニューヨーク州 ニューヨーク サウス・キー 2',
  lat: 40.7,
  long: -74,
  names: ['New York', 'ニューヨーク'],
  reading: 'にゅーよーく',
}
const tokyo: City = {
  english: '3 Chome-14-1 Minamihama, Minato City, Tokyo 108-0099, Japan',
  japanese: '日本、〒108-0099 東京都港区南浜３丁目１４−１ 南浜グランドタワー別館',
  lat: 35.68,
  long: 139.76,
  names: ['Tokyo', '東京'],
  reading: 'とうきょうと',
}
const zurich: City = {
  english: 'Seeweg 4, 8001 Zürich, Switzerland',
  japanese: 'スイス 〒8001 チューリッヒ ゼーヴェーク 4',
  lat: 47.37,
  long: 8.54,
  names: ['Zürich', 'Zurich', 'チューリッヒ'],
  reading: 'ちゅーりっひ',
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
  [
    zurich,
    [
      ['schanzenhof', 'Schanzenhof', 'シャンツェンホーフ', 'しゃんつぇんほーふ'],
      ['bergstuebli', 'Bergstübli', 'ベルクシュテューブリ', 'べるくしゅてゅーぶり'],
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

export type SamplePlace = (typeof samplePlaces)[number]

/** A place as stored with an event after a host has picked it from the suggestions. */
export const toPickedPlace = (
  {id, lat, long, ...labels}: SamplePlace,
  language: 'english' | 'japanese' = 'english',
) => ({label: labels[language], lat, long, placeId: id})

export const pickPlace = (id: string, language?: 'english' | 'japanese') => {
  const place = samplePlaces.find(one => one.id === id)
  if (!place) throw new Error(`There is no sample place ${id}`)
  return toPickedPlace(place, language)
}

/** Finds the sample place or, failing that, the city that an address contains. */
export function findSamplePlace(address: string) {
  const text = address.toLowerCase()
  return [...samplePlaces, newYork, tokyo, zurich].find(({names}) =>
    names.some(name => text.includes(name.toLowerCase())),
  )
}
