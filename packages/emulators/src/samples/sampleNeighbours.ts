import {ResolveFirstAndLastName} from '../../../components/src/model/members/nameHelpers.ts'
import {DAY} from '../durations.ts'
import type {World} from '../World.ts'
import {portraitPath} from './pictures/sampleImages.ts'
import {neighbour} from './samplePeople.ts'

type Neighbour = [
  fullName: string,
  bio: string,
  /** empty: without a photo */
  look: string,
  contact?: {email?: string; phoneNumber?: string},
]

/**
 * Sample users who fill the groups and can't sign in. Their phone numbers are reserved for fiction, or not
 * assignable.
 */
const neighbours: Neighbour[] = [
  ['Aiko Tanabe', 'Early runs, late breakfasts.', 'bob black tan'],
  ['Ben Okafor', 'First half marathon in spring 🏃🏿‍♂️ Goal: 1:59:59', 'short black dark'],
  ['María del Carmen Ibarra López', 'I bring the orange slices 🍊', 'long brown olive'],
  ['西村 大輔', '週末はだいたい走っています。', 'swept black tan'],
  ['Élise Fontaine', '', '', {email: 'Elise.Fontaine+garden@Example.com'}],
  ['Farid', 'Trail shoes only.', 'swept black olive'],
  [
    'Grace O’Brien',
    'New in town and happy to be here.',
    'long red fair',
    {email: "grace.o'brien@mail.example", phoneNumber: '+353209100107'},
  ],
  ['小川 陽菜', 'ゆっくりペースが好きです。', 'bob black tan'],
  ['Ivan Petrov', '', 'short grey fair'],
  ['jasmine bello', 'Ask me about the hill loop ⛰️', 'curls black dark'],
  ['藤原 健太', '犬と一緒に走ります。', 'short black tan'],
  ['Łukasz Wiśniewski', 'Physiotherapist by day.\n→ https://example.com/łukasz#termine', ''],
  ['Marcus Odell Jr.', '', 'bald black dark'],
  ['Naomi Feldman', 'Coffee after the run is the point.', 'curls brown fair'],
  ['Søren Lund', 'Sub-50 someday.', 'swept blond fair', {phoneNumber: '+46701740615'}],
  ['髙橋 美咲', 'フルマラソンに挑戦中。', 'bun black tan', {phoneNumber: '+819000012316'}],
  [
    'Priya Venkataramanan Krishnamurthy-Subramaniam',
    'Mother of two, runner of few kilometres.',
    'long black brown',
  ],
  ['Robert (Bob) Smith', '', 'short red fair'],
  [
    'Rosa Mendes',
    'I take the photos 📸https://example.com/rosa?album=pier&year=2026#latest\n\nNot happy with one? Tell me, and it’s gone.',
    '',
  ],
  ['石田 翔太', '', 'swept black tan'],
  ['Samuel Adeyemi', 'Pacing the six-minute group.', 'short black dark'],
  ['Tessa van der Meer', 'Back after an injury.', 'bob red fair', {phoneNumber: '+491713920022'}],
  ['أحمد الخطيب', 'أحب الجري صباحًا قرب الماء.', 'swept black brown'],
  ['松井 結衣', '海沿いのコースがおすすめです。', 'long black tan', {phoneNumber: '+819000012324'}],
  ['Viktor Hale', 'Rain or shine.', 'bald brown fair'],
  ['김서연', '해 뜨는 사진을 모아요. Collecting sunrise pictures.', ''],
  ['Đặng Thị Mỹ Linh', '', 'bun brown olive'],
  ['岡本 蓮', '仕事の前に5キロ。', 'swept brown tan'],
  ['Yara Haddouch', 'Weekend long runs.', 'curls black brown', {phoneNumber: '+33639980129'}],
  ['Zoë Papadakis', '', 'long brown fair', {phoneNumber: '+61491570156'}],
  ['Arjun Mehta', 'Learning to enjoy slow runs.', 'swept black brown'],
  ['平野 さくら', 'よろしくお願いします！', 'bob brown tan', {phoneNumber: '+819000012332'}],
  ['Sarah Kim', '', ''],
  ['Päivi Koskinen', 'Orienteering convert.', 'bun grey fair'],
  ['Emeka Uche', 'Drummer, baker, runner.', 'short black dark'],
  ['村上 悠真', '', 'short black tan'],
  ['Guðrún Helga Jónsdóttir', 'Cold water afterwards, always.', 'long blond fair'],
  ['Sarah Kim', 'The other Sarah 👋', 'short black tan', {phoneNumber: '+447700900138'}],
  ['Hana Novotná', 'Counting laps so that you need not.', 'bob brown fair'],
  ['和田 直樹', '写真と散歩と走ること。', ''],
]

/** Numbers 555-0100 to 555-0199 are reserved for fiction. */
const americanNumber = (number: number) => `+1646555${String(100 + number).padStart(4, '0')}`

/** Adds the users who fill the groups, named as if they had typed their full name. */
export function addNeighbours({database, storageOrigin}: World) {
  for (const [index, [fullName, bio, look, contact]] of neighbours.entries()) {
    const [firstName, lastName] = ResolveFirstAndLastName(fullName)
    const url = storageOrigin + portraitPath(look, index)
    database.write({
      [`userSettings/${neighbour(index + 1)}`]: {
        bio,
        creationTimestamp: Date.now() - 400 * DAY,
        firstName,
        fullName,
        lastName,
        phoneNumber: americanNumber(index + 1),
        profilePhotos: look ? {main: {order: 1, url}} : null,
        ...contact,
      },
    })
  }
}
