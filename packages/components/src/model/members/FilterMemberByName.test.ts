import {FilterMemberByName} from './FilterMemberByName'

it.each([
  ['Seán O’Brien', ["o'b", 'obrien', "sean o'b", 'O´Brien'], ['brien']],
  ['Anna  Smith-Jones', ['jones', 'smith-j', 'anna smith'], ['ones', 'smith anna']],
  ['Robert (Bob) Smith', ['bob', '(bob', 'smith'], ['ob']],
  ['Robert “Bob” Smith', ['"bob"', 'robert bob'], ['ob']],
  ['Søren Łukasz Đặng', ['soren', 'łu', 'luk', 'dang'], ['oren']],
  ['İrem Işık', ['irem', 'isik', 'IŞIK'], []],
  ['김서연', ['김', '서연', '김서연'.normalize('NFD')], ['박']],
  ['أحمد علي', ['احمد', 'أحمد', 'علي'], ['حمد']],
  ['امیر\u200cحسین', ['امیرحسین'], ['حسین']],
  ['髙橋 花子(Hanako)', ['高橋', '髙橋花', '花子', 'hana'], ['橋高']],
  ['冨田 葛\u{e0100}美', ['富田', '葛美'], ['田富']],
  ['ｼﾞｮﾝ・スミス', ['じょん', 'ジョンス', 'スミス'], ['スミソ']],
])('%s is found by %j, but not by %j', (name, queries, others) => {
  expect(queries.filter(query => !FilterMemberByName(name, query))).toEqual([])
  expect(others.filter(query => FilterMemberByName(name, query))).toEqual([])
})
