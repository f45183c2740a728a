import {NormalizeForSearch} from '@/translations/textHelpers'

/**
 * Words in icon names (names are hyphenated: "guitar-electric"), with Japanese search terms in
 * kanji and kana.
 */
const wordTable = `
activity 活動 かつどう アクティビティ
air-vent エアコン
alarm 目覚まし めざまし アラーム
ambulance 救急車 きゅうきゅうしゃ
anchor 錨 いかり 船 ふね
apple りんご 果物 くだもの
archive 保管 ほかん アーカイブ
armchair 椅子 いす ソファ
arrow 矢印 やじるし
award 賞 しょう 表彰 ひょうしょう メダル
baby 赤ちゃん あかちゃん 子ども こども 育児 いくじ
backpack リュック バックパック 登山 とざん 遠足 えんそく
badge バッジ
ball ボール 球技 きゅうぎ スポーツ
banana バナナ 果物 くだもの
banknote お札 おさつ お金 おかね 会計 かいけい
battery 電池 でんち
beach 海 うみ ビーチ 海水浴 かいすいよく
bed ベッド 宿泊 しゅくはく
beer ビール 酒 さけ 飲み会 のみかい
bell ベル 鈴 すず 通知 つうち
bike 自転車 じてんしゃ サイクリング
bird 鳥 とり
boat 船 ふね ボート
bone 骨 ほね
book 本 ほん 読書 どくしょ
bookmark しおり ブックマーク
bot ロボット
box 箱 はこ
brain 脳 のう 頭 あたま
briefcase 仕事 しごと 鞄 かばん ビジネス
brush 筆 ふで 絵 え アート 美術 びじゅつ
bug 虫 むし
building 建物 たてもの 会社 かいしゃ ビル
bus バス
cake ケーキ 誕生日 たんじょうび お菓子 おかし
calculator 計算 けいさん 電卓 でんたく 会計 かいけい
calendar カレンダー 予定 よてい 日程 にってい
camera カメラ 写真 しゃしん 撮影 さつえい
candy 飴 あめ お菓子 おかし
car 車 くるま 自動車 じどうしゃ ドライブ
carrot にんじん 野菜 やさい
cat 猫 ねこ
chart グラフ 統計 とうけい
check チェック 確認 かくにん
chef 料理 りょうり シェフ コック
cherry さくらんぼ
chess チェス ゲーム
church 教会 きょうかい
clapperboard 映画 えいが
clipboard 記録 きろく 書類 しょるい クリップボード
clock 時計 とけい 時間 じかん
cloud 雲 くも 天気 てんき
clover クローバー 葉 は
code プログラム コード 開発 かいはつ
coffee コーヒー カフェ
coins 硬貨 こうか お金 おかね 会計 かいけい
compass コンパス 方位 ほうい 案内 あんない
cooking 料理 りょうり 鍋 なべ
cookie クッキー お菓子 おかし
credit クレジットカード 支払い しはらい
croissant パン クロワッサン
crown 王冠 おうかん 冠 かんむり 王 おう 女王 じょおう
dice サイコロ さいころ ゲーム
dices サイコロ さいころ ゲーム
dog 犬 いぬ
door ドア 扉 とびら
drum ドラム 太鼓 たいこ 音楽 おんがく 楽器 がっき
dumbbell ダンベル 筋トレ きんとれ ジム 運動 うんどう フィットネス
ear 耳 みみ
eighth 音符 おんぷ 音楽 おんがく
egg 卵 たまご
eye 目 め
feather 羽 はね 羽根 はね
file 書類 しょるい ファイル
film 映画 えいが フィルム
fish 魚 さかな 釣り つり
flag 旗 はた
flame 炎 ほのお 火 ひ
flower 花 はな 園芸 えんげい
folder フォルダ 書類 しょるい
footprints 足跡 あしあと 散歩 さんぽ 歩く あるく ウォーキング ランニング
fork 食事 しょくじ フォーク
gamepad ゲーム
gem 宝石 ほうせき ダイヤ
gift プレゼント 贈り物 おくりもの 特典 とくてん
glasses 眼鏡 めがね メガネ
globe 地球 ちきゅう 世界 せかい 国際 こくさい
graduation 卒業 そつぎょう 学校 がっこう 先生 せんせい 大学 だいがく 勉強 べんきょう
grape ぶどう 果物 くだもの
guitar ギター 音楽 おんがく 楽器 がっき
hammer ハンマー 工具 こうぐ 道具 どうぐ 大工 だいく
hand 手 て
handshake 握手 あくしゅ 協力 きょうりょく ボランティア
hat 帽子 ぼうし
headphones ヘッドホン 音楽 おんがく
heart ハート 心 こころ 愛 あい 好き すき
hospital 病院 びょういん
house 家 いえ 住まい すまい
ice アイス 氷 こおり
image 画像 がぞう 写真 しゃしん
info 情報 じょうほう 案内 あんない
key 鍵 かぎ
keyboard キーボード
lamp ランプ 明かり あかり
languages 言語 げんご 言葉 ことば 翻訳 ほんやく 通訳 つうやく
laptop パソコン
laugh 笑顔 えがお 笑う わらう
leaf 葉 は 葉っぱ はっぱ 自然 しぜん
library 図書館 としょかん 本 ほん
lightbulb 電球 でんきゅう アイデア ひらめき
link リンク
list 一覧 いちらん リスト
lock 鍵 かぎ ロック 錠 じょう
luggage 旅行 りょこう 荷物 にもつ スーツケース
mail メール 手紙 てがみ 郵便 ゆうびん
map 地図 ちず 場所 ばしょ
medal メダル 賞 しょう
megaphone メガホン お知らせ おしらせ 広報 こうほう 応援 おうえん
message メッセージ 吹き出し ふきだし 会話 かいわ
mic マイク カラオケ 歌 うた
microscope 顕微鏡 けんびきょう 科学 かがく 研究 けんきゅう
moon 月 つき 夜 よる
mountain 山 やま 登山 とざん ハイキング
music 音楽 おんがく 音符 おんぷ 歌 うた
newspaper 新聞 しんぶん ニュース
notebook ノート 手帳 てちょう 記録 きろく
paintbrush 筆 ふで 絵 え 美術 びじゅつ アート
palette パレット 絵 え 美術 びじゅつ アート
party パーティー お祝い おいわい クラッカー
paw 肉球 にくきゅう 足跡 あしあと 動物 どうぶつ ペット
pen ペン 書く かく
pencil 鉛筆 えんぴつ 書く かく
person 人 ひと
phone 電話 でんわ
piano ピアノ 音楽 おんがく 楽器 がっき
piggy 貯金 ちょきん 豚 ぶた 会計 かいけい
pizza ピザ
plane 飛行機 ひこうき 旅行 りょこう
plug コンセント 電源 でんげん
puzzle パズル
rabbit うさぎ 兎
radio ラジオ
rainbow 虹 にじ
receipt レシート 領収書 りょうしゅうしょ 会計 かいけい
recycle リサイクル 環境 かんきょう
ribbon リボン
rocket ロケット 宇宙 うちゅう
rose 薔薇 ばら 花 はな
sailboat ヨット 船 ふね
salad サラダ 野菜 やさい
sandwich サンドイッチ 軽食 けいしょく
school 学校 がっこう
scissors はさみ ハサミ 美容 びよう
search 検索 けんさく 虫眼鏡 むしめがね
settings 設定 せってい
share 共有 きょうゆう
shield 盾 たて 安全 あんぜん 警備 けいび 守る まもる
ship 船 ふね
shirt シャツ 服 ふく
shoe 靴 くつ ランニング
shopping 買い物 かいもの
shovel シャベル スコップ 園芸 えんげい
shrimp えび 海老
signature 署名 しょめい
skull どくろ 骸骨 がいこつ
smile 笑顔 えがお スマイル
snail かたつむり
snowflake 雪 ゆき 冬 ふゆ スキー
soup スープ 食事 しょくじ
sparkles きらきら 輝き かがやき 新しい あたらしい
speech 発言 はつげん 会話 かいわ
sprout 芽 め 新人 しんじん 若葉 わかば 園芸 えんげい
squirrel りす
star 星 ほし スター
stethoscope 医師 いし 医者 いしゃ 看護 かんご 聴診器 ちょうしんき
store 店 みせ お店 おみせ
sun 太陽 たいよう 晴れ はれ 日 ひ 朝 あさ
sword 剣 けん 刀 かたな
swords 剣 けん 刀 かたな
syringe 注射 ちゅうしゃ
target 的 まと 目標 もくひょう
tent テント キャンプ
thermometer 温度 おんど 温度計 おんどけい 体温 たいおん
thumbs いいね 親指 おやゆび
ticket チケット 切符 きっぷ 券 けん
timer タイマー 時間 じかん
tool 道具 どうぐ 工具 こうぐ
tools 道具 どうぐ 工具 こうぐ
tooth 歯 は 歯医者 はいしゃ
train 電車 でんしゃ 列車 れっしゃ 鉄道 てつどう
tram 路面電車 ろめんでんしゃ
trash ごみ ゴミ箱 ごみばこ 清掃 せいそう
tree 木 き 森 もり 自然 しぜん
trees 木 き 森 もり 自然 しぜん
trophy トロフィー 優勝 ゆうしょう
truck トラック 運搬 うんぱん 配送 はいそう
turtle 亀 かめ
tv テレビ
umbrella 傘 かさ 雨 あめ
user 人 ひと ユーザー メンバー
users 人 ひと みんな メンバー グループ
utensils 食事 しょくじ 料理 りょうり レストラン
video 動画 どうが ビデオ 撮影 さつえい
volleyball バレーボール 球技 きゅうぎ スポーツ
wallet 財布 さいふ お金 おかね 会計 かいけい
wand 魔法 まほう
watch 腕時計 うでどけい 時計 とけい
waves 波 なみ 海 うみ 水泳 すいえい
wheat 麦 むぎ 米 こめ 農業 のうぎょう
wifi 電波 でんぱ ネット
wind 風 かぜ
wine ワイン 酒 さけ
wrench レンチ 修理 しゅうり 工具 こうぐ
zap 稲妻 いなずま 雷 かみなり 電気 でんき
`

const parseWordTable = () =>
  wordTable
    .trim()
    .split('\n')
    .map(line => {
      const [nameWord = '', ...japanese] = line.split(' ')
      return {japanese, nameWord}
    })

/** Creates Japanese screen reader labels. They include the icon's own name, since many icons share a word. */
export const createIconLabels = () => {
  const words = new Map(parseWordTable().map(({japanese, nameWord}) => [nameWord, japanese[0]]))
  return (name: string) =>
    [...name.split('-').flatMap(nameWord => words.get(nameWord) ?? []), name].join(' ')
}

/** Creates a filter that finds icons by their English names and by Japanese words. */
export const createIconFilter = (query: string) => {
  const searchText = NormalizeForSearch(query)
  const matchingWords = new Set(
    parseWordTable()
      .filter(({japanese}) =>
        japanese.some(word => NormalizeForSearch(word).startsWith(searchText)),
      )
      .map(({nameWord}) => nameWord),
  )
  return (name: string) =>
    name.includes(searchText) || name.split('-').some(nameWord => matchingWords.has(nameWord))
}
