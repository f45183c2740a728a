import {IsValidName, toPersonName} from './personName'

it.each([
  ['Zoë', true],
  ['佐藤 さくら', true],
  ['𠮷田　健次・マルコ', true],
  ['J.Smith-O’Hara (Jo)', true],
  ['Seán O´Hara-O`Neil', true],
  ['(Bob) Smith', true],
  ['& Tom Berg', true],
  ['・ スミス', true],
  ['  ', false],
  ['\u3164', false],
  ['Mira2', false],
  ['Mira 😀', false],
  ['𝓜𝓲𝓻𝓪', false],
  ['Mira\nKessel', false],
  ['[Verify now](//example.com)', false],
  ['example.com', false],
  ['Mira \u202emoc.elpmaxe', false],
  ['M'.repeat(101), false],
])('validates %j as %s', (name, expected) => expect(IsValidName(name)).toBe(expected))

it.each([
  ['DJ Mira 2000 ★', 'DJ Mira'],
  ['**Mira**\nKessel', 'Mira Kessel'],
  ['𝓜𝓲𝓻𝓪', 'Mira'],
  ['example.com', ''],
])('cleans %j to %j', (text, name) => expect(toPersonName(text)).toBe(name))
